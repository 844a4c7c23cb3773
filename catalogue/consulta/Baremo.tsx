import { StyleSheet, View } from 'react-native';
import { BAREMO_NO_APTO, DEFINICIONES, NOTA_TIEMPOS } from '@/catalogue/examen';
import { type GrupoVehiculo } from '@/catalogue/permisos';
import { Punto } from '@/ui/etiquetas/Estado';
import { FilaGrupo, Grupo } from '@/ui/tarjetas/Grupo';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { Seccion, Txt } from '@/ui/texto/Txt';
import { C, PUNTO_GRAVEDAD, R } from '@/ui/tokens';

const PISTA =
  'En la pista (circuito cerrado), en el conjunto de las maniobras: no apto con 1 eliminatoria, 2 deficientes, 1 deficiente y 2 leves, o 4 leves.';
const PISTA_MOTO = ' En moto, las maniobras C, D y F, en 25 segundos como máximo.';

export function Baremo({ vehiculo }: { vehiculo: GrupoVehiculo }) {
  return (
    <>
      <Seccion style={e.titulo}>Las tres gravedades</Seccion>
      {DEFINICIONES.map(({ k, titulo, texto }) => (
        <Tarjeta key={k} radio={R.tarjeta2} relleno={16} style={e.definicion}>
          <View style={e.gravedad}>
            <Punto color={PUNTO_GRAVEDAD[k]} tam={12} />
            <Txt f="textoSemi">{titulo}</Txt>
          </View>
          <Txt s={15} lh={21} c={C.dim}>
            {texto}
          </Txt>
        </Tarjeta>
      ))}
      <Seccion style={e.titulo}>El aspirante es no apto con…</Seccion>
      <Grupo>
        {BAREMO_NO_APTO.map(({ con, letras }, i) => (
          <FilaGrupo key={letras} ultima={i === BAREMO_NO_APTO.length - 1} style={e.limite}>
            <Txt f="textoSemi" style={e.con}>
              {con}
            </Txt>
            <Txt aria-hidden f="textoSemi" s={14} ls={1.5} c={C.dim}>
              {letras}
            </Txt>
          </FilaGrupo>
        ))}
      </Grupo>
      {vehiculo !== 'turismo' && <Nota>{PISTA + (vehiculo === 'moto' ? PISTA_MOTO : '')}</Nota>}
      <Nota>{NOTA_TIEMPOS}</Nota>
    </>
  );
}

const Nota = ({ children }: { children: string }) => (
  <Txt s={15} lh={21} c={C.dim}>
    {children}
  </Txt>
);

const e = StyleSheet.create({
  titulo: { paddingTop: 8 },
  definicion: { gap: 6 },
  gravedad: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  limite: { minHeight: 52 },
  con: { flex: 1 },
});
