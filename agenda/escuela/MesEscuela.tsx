import { StyleSheet, View } from 'react-native';
import { useAhora } from '@/core/ahora';
import { useCarga } from '@/core/carga';
import { useAlDia } from '@/core/foco';
import { inicioMes, mesAnoES, partes, ymdES } from '@/core/fechas';
import { ConFlechas } from '@/ui/calendario/ConFlechas';
import { RejillaMes } from '@/ui/calendario/RejillaMes';
import { AvisoAmbar } from '@/ui/tarjetas/AvisoAmbar';
import { Cifra } from '@/ui/tarjetas/Cifra';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { Vacio } from '@/ui/tarjetas/Vacio';
import { contar } from '@/ui/texto/frases';
import { TextoCorto } from '@/ui/texto/TextoCorto';
import { TINTE } from '@/ui/tintes';
import { R } from '@/ui/tokens';
import { cargarMes } from './datos';

const SIN_MES = 'No se ha podido cargar el mes. Revisa la conexión.';

type Props = { aid: string; mes: number; onMes: (mes: number) => void; onDia: (dia: number) => void };

/** How many classes the school has on each day of a month. */
export function MesEscuela({ aid, mes, onMes, onDia }: Props) {
  const ahora = useAhora();
  const { datos, cargando, fallo, recargar } = useCarga(() => cargarMes(aid, mes, inicioMes(mes, 1)), [aid, mes]);
  useAlDia(recargar);
  const total = datos && Object.values(datos).reduce((suma, n) => suma + n, 0);
  return (
    <>
      <View style={e.portada}>
        <ConFlechas
          que="Mes"
          titulo={mesAnoES(mes)}
          tinte={TINTE.agenda}
          onPaso={(paso) => onMes(inicioMes(mes, paso))}
        />
        <Cifra valor={total ?? '–'} unidad={total === 1 ? 'clase' : 'clases'} tinte={TINTE.agenda} s={40} />
      </View>
      {fallo && datos && <AvisoAmbar texto={SIN_MES} />}
      {fallo && !cargando && !datos ? (
        <Vacio texto={SIN_MES} accion={{ texto: 'Reintentar', onPress: recargar }} />
      ) : (
        <Tarjeta relleno={10}>
          <RejillaMes
            mes={mes}
            ahora={ahora}
            tinte={TINTE.agenda}
            dia={(dia) => {
              const n = datos?.[ymdES(dia)] ?? 0;
              const cuantas = datos ? `: ${contar(n, 'clase')}` : '';
              return { etiqueta: `Día ${partes(dia).d}${cuantas}`, apagado: !n, marca: n > 0 && <Cuenta n={n} /> };
            }}
            onDia={onDia}
          />
        </Tarjeta>
      )}
    </>
  );
}

const Cuenta = ({ n }: { n: number }) => (
  <View style={e.cuenta}>
    <TextoCorto f="textoSemi" s={12} c={TINTE.agenda.tinta}>
      {n}
    </TextoCorto>
  </View>
);

const e = StyleSheet.create({
  portada: { gap: 8, padding: 14, borderRadius: R.xl, backgroundColor: TINTE.agenda.fondo },
  cuenta: { paddingHorizontal: 8, paddingVertical: 1, borderRadius: R.pill, backgroundColor: TINTE.agenda.fondo },
});
