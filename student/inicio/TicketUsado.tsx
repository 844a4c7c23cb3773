import { StyleSheet, View } from 'react-native';
import { useRouter } from 'expo-router';
import { DIAS_ES, diaMesES, diasEntre, diaSemana, horaES } from '@/core/fechas';
import { primerNombre } from '@/core/texto';
import { type ClaseConTicket, numerosDe, type RecuentoTickets, type UsoTicket } from '@/student/tickets/cuenta';
import { DibujoTicketPartido } from '@/student/tickets/dibujos';
import { Boton } from '@/ui/botones/Boton';
import { Cifra } from '@/ui/tarjetas/Cifra';
import { Txt } from '@/ui/texto/Txt';
import { TINTE } from '@/ui/tintes';
import { C, R } from '@/ui/tokens';
import { Dialogo } from '@/ui/ventanas/Dialogo';
import { TituloVentana } from '@/ui/ventanas/Ventana';

type Props = {
  cuenta: RecuentoTickets;
  uso: (UsoTicket & { clase: ClaseConTicket }) | undefined;
  ahora: number;
  onCerrar: () => void;
};

function cuandoFue(t: number, ahora: number): string {
  const dias = diasEntre(t, ahora);
  if (dias === 0) return 'de hoy';
  return dias === 1 ? 'de ayer' : `del ${DIAS_ES[diaSemana(t)]} ${diaMesES(t)}`;
}

/** Tells once that a class has used tickets. */
export function TicketUsado({ cuenta: { quedan, total }, uso, ahora, onCerrar }: Props) {
  const router = useRouter();
  const verTickets = () => {
    onCerrar();
    router.push('/tickets');
  };
  return (
    <Dialogo
      visible={!!uso}
      onCerrar={onCerrar}
      pie={
        <>
          <Boton variante="suave" texto="Ver mis tickets" onPress={verTickets} />
          <Boton texto="Vale" onPress={onCerrar} />
        </>
      }
    >
      {uso && <Contenido uso={uso} ahora={ahora} />}
      <View style={e.quedan}>
        <Cifra
          valor={quedan}
          unidad={`${quedan === 1 ? 'te queda' : 'te quedan'}, de ${total}`}
          tinte={TINTE.tickets}
        />
      </View>
    </Dialogo>
  );
}

function Contenido({ uso, ahora }: { uso: NonNullable<Props['uso']>; ahora: number }) {
  const { profesor, firmada, inicio, fin } = uso.clase;
  const t = Date.parse(inicio);
  const n = uso.hasta - uso.desde + 1;
  const horas = `de ${horaES(t)} a ${horaES(Date.parse(fin))}.`;
  const quien = profesor ? `Con ${primerNombre(profesor)}, ${horas}` : `De${horas.slice(2)}`;
  return (
    <>
      <View style={e.dibujo}>
        <DibujoTicketPartido numero={numerosDe(uso)} texto={`${diaMesES(t)}, ${horaES(t)}`} />
      </View>
      <TituloVentana>{`Tu clase ${cuandoFue(t, ahora)} usó ${n === 1 ? 'un ticket' : `${n} tickets`}`}</TituloVentana>
      <Txt s={15} lh={21} c={C.dim} centrado>
        {`${quien}${firmada ? ' La firmaste al terminar.' : ''}`}
      </Txt>
    </>
  );
}

const e = StyleSheet.create({
  dibujo: { alignItems: 'center' },
  quedan: { alignItems: 'center', padding: 14, borderRadius: R.campo, backgroundColor: TINTE.tickets.fondo },
});
