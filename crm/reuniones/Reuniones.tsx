import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAhora, useDia } from '@/core/ahora';
import { DIAS_ES, diaSemana, inicioDia, inicioMes, MESES_ES, mesES, partes } from '@/core/fechas';
import { type DatosComercial, SIN_COMERCIAL, useComercial } from '@/crm/datos';
import { reunionesDelDia, reunionesPorDia, reunionesSemana } from '@/crm/modelo/reuniones';
import { VIOLETA } from '@/crm/tintes';
import { ConFlechas } from '@/ui/calendario/ConFlechas';
import { PuntosDia } from '@/ui/calendario/PuntosDia';
import { RejillaMes } from '@/ui/calendario/RejillaMes';
import { DibujoReunion } from '@/ui/dibujos/DibujoReunion';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Cifra } from '@/ui/tarjetas/Cifra';
import { Rincon } from '@/ui/tarjetas/Rincon';
import { SinDatos } from '@/ui/tarjetas/SinDatos';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { Vacio } from '@/ui/tarjetas/Vacio';
import { contar } from '@/ui/texto/frases';
import { Etiqueta, Txt } from '@/ui/texto/Txt';
import { R } from '@/ui/tokens';
import { TarjetaReunion } from './TarjetaReunion';

const MAX_PUNTOS = 3;
const ELEGIDO = { ...VIOLETA, tinta: VIOLETA.fuerte };

/** The team's sales meetings, month by month. */
export function Reuniones() {
  const { datos, fallo, recargar } = useComercial();
  return (
    <Pantalla conTabs>
      <CabeceraVolver titulo="Reuniones" sub="Las del comercial, en Google Calendar" />
      {datos ? (
        <Calendario datos={datos} />
      ) : (
        <SinDatos fallo={fallo} recargar={recargar} texto={SIN_COMERCIAL} filas={4} />
      )}
    </Pantalla>
  );
}

function Calendario({ datos }: { datos: DatosComercial }) {
  const { reuniones } = datos;
  const ahora = useAhora();
  const hoy = inicioDia(ahora);
  const [dia, elegir] = useDia(hoy);
  const [mesElegido, irA] = useState<number | null>(null);
  const mes = mesElegido ?? inicioMes(dia);
  const { a, m } = partes(mes);
  const nombreMes = MESES_ES[m - 1] ?? '';
  const porDia = reunionesPorDia(reuniones, a, m);
  const delMes = [...porDia.values()].reduce((suma, n) => suma + n, 0);
  const noShow = reuniones.filter(
    ({ estado, empieza }) => estado === 'no_show' && inicioMes(Date.parse(empieza)) === mes,
  ).length;
  const delDia = reunionesDelDia(reuniones, dia);
  return (
    <>
      <View style={e.resumen}>
        <Rincon top={12} right={10}>
          <DibujoReunion ancho={92} />
        </Rincon>
        <Cifra valor={reunionesSemana(reuniones, ahora).length} unidad="esta semana" tinte={VIOLETA} s={44} />
        <Txt c={VIOLETA.texto}>{`${delMes} en ${nombreMes}${noShow ? `; ${noShow} no show` : ''}`}</Txt>
      </View>
      <Tarjeta style={e.calendario}>
        <ConFlechas
          titulo={`${mesES(mes)} de ${a}`}
          que="Mes"
          tinte={VIOLETA}
          onPaso={(paso) => irA(inicioMes(mes, paso))}
        />
        <RejillaMes
          mes={mes}
          ahora={ahora}
          tinte={ELEGIDO}
          elegido={dia}
          onDia={elegir}
          dia={(este) => {
            const { d } = partes(este);
            const n = porDia.get(d) ?? 0;
            const cuantas = n ? `, ${contar(n, 'reunión', 'reuniones')}` : '';
            const color = este === dia ? '#FFFFFF' : VIOLETA.fuerte;
            return {
              etiqueta: `${d} de ${nombreMes}${cuantas}`,
              apagado: este < hoy,
              marca: <PuntosDia colores={Array.from({ length: Math.min(n, MAX_PUNTOS) }, () => color)} />,
            };
          }}
        />
      </Tarjeta>
      <Etiqueta>{`${dia === hoy ? 'Hoy, ' : ''}${DIAS_ES[diaSemana(dia)]} ${partes(dia).d}`}</Etiqueta>
      {delDia.map((reunion) => (
        <TarjetaReunion
          key={reunion.id}
          reunion={reunion}
          ahora={ahora}
          autoescuela={datos.lista.find((ficha) => ficha.a.id === reunion.autoescuela_id)?.a.nombre}
        />
      ))}
      {!delDia.length && <Vacio texto="Ese día no hay reuniones." />}
    </>
  );
}

const e = StyleSheet.create({
  resumen: { overflow: 'hidden', gap: 2, padding: 18, borderRadius: R.xl, backgroundColor: VIOLETA.fondo },
  calendario: { gap: 10 },
});
