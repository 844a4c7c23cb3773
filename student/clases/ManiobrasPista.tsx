import { StyleSheet, View } from 'react-native';
import { MANIOBRAS, TIEMPO_MOTO_MS } from '@/catalogue/maniobras';
import { faltasPorManiobra, textoTiempo } from '@/catalogue/vueltas';
import { type Falta, type PistaClase } from '@/core/registros';
import { Etiqueta } from '@/ui/etiquetas/Etiqueta';
import { Medalla } from '@/ui/etiquetas/Medalla';
import { FilaGrupo, Grupo } from '@/ui/tarjetas/Grupo';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { Vacio } from '@/ui/tarjetas/Vacio';
import { contar } from '@/ui/texto/frases';
import { Etiqueta as Rotulo, Seccion, Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';

/** What was practised on the closed track. */
export function ManiobrasPista({ pista, faltas }: { pista: PistaClase | null | undefined; faltas: readonly Falta[] }) {
  const porManiobra = faltasPorManiobra(faltas, pista);
  const hechas = MANIOBRAS.map((m) => ({
    m,
    ...pista?.maniobras?.[m.k],
    n: porManiobra.get(m.k)?.length ?? 0,
  })).filter(({ intentos = 0, sale, n }) => intentos > 0 || typeof sale === 'boolean' || n > 0);
  const tiempos = pista?.tiempos ?? [];
  return (
    <>
      <Seccion>Maniobras en pista</Seccion>
      {!hechas.length && <Vacio texto="Tu profesor no apuntó maniobras en esta clase." />}
      {hechas.length > 0 && (
        <Grupo>
          {hechas.map(({ m, intentos = 0, sale, n }, i) => (
            <FilaGrupo key={m.k} ultima={i === hechas.length - 1}>
              <View style={e.letra}>
                <Txt f="titulo" s={m.k.length > 1 ? 11 : 16}>
                  {m.k}
                </Txt>
              </View>
              <View style={e.textos}>
                <Txt f="textoSemi" lh={21}>
                  {m.t}
                </Txt>
                <View style={e.etiquetas}>
                  <Etiqueta texto={sale ? 'Te sale' : 'Aún no'} tono={sale ? 'ok' : 'aviso'} />
                  <Etiqueta
                    sf="number.circle"
                    texto={[contar(intentos, 'intento'), n && contar(n, 'falta')].filter(Boolean).join(', ')}
                  />
                </View>
              </View>
            </FilaGrupo>
          ))}
        </Grupo>
      )}
      {tiempos.length > 0 && <Vueltas tiempos={tiempos} />}
    </>
  );
}

function Vueltas({ tiempos }: { tiempos: readonly number[] }) {
  const mejor = textoTiempo(Math.min(...tiempos));
  const dentro = tiempos.filter((ms) => ms <= TIEMPO_MOTO_MS).length;
  return (
    <Tarjeta style={e.vueltas}>
      <Rotulo>Tiempo C + D + F (máximo 25 s)</Rotulo>
      <View accessible role="img" aria-label={`Tu mejor vuelta: ${mejor}`} style={e.mejor}>
        <Medalla puesto={0} size={26} />
        <Txt f="titulo" s={28} lh={34}>
          {mejor}
        </Txt>
      </View>
      <Txt s={15} c={C.dim}>{`${dentro} de ${tiempos.length} dentro de tiempo`}</Txt>
    </Tarjeta>
  );
}

const e = StyleSheet.create({
  letra: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: C.gris,
  },
  textos: { flex: 1, gap: 6 },
  etiquetas: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  vueltas: { gap: 6 },
  mejor: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
