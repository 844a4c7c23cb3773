import { G, Path } from 'react-native-svg';
import { Lienzo, Linea, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = { lila: ['#B57CF0', '#8A42D4'], ambar: ['#FFC94D', '#F59E0B'] } as const;
const BARRAS = [
  [24, 36],
  [68, 60],
  [112, 86],
] as const;

export function DibujoGrafica({ ancho = 92 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[180, 160]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={90} y={146} rx={74} />
          {BARRAS.map(([x, alto]) => (
            <G key={x} strokeWidth="4" strokeLinejoin="round">
              <Path d={`M${x + 30} ${144 - alto}l10-9v${alto}l-10 9z`} fill="#6B2CB0" stroke="#6B2CB0" />
              <Path d={`M${x} ${144 - alto}l10-9h30l-10 9z`} fill="#D9B8FA" stroke="#D9B8FA" />
              <Path d={`M${x} ${144 - alto}h30v${alto}h-30z`} fill={t.lila} stroke={t.lila} />
            </G>
          ))}
          <Linea d="M22 78C56 72 84 52 104 24M82 24l23-3 5 23" color={t.ambar} grosor={11} />
        </>
      )}
    </Lienzo>
  );
}
