import { Circle, G, Path, Rect } from 'react-native-svg';
import { Lienzo, Linea, NOCHE, PAPEL, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = { noche: NOCHE, oro: ['#FFD25E', '#E9A010'], papel: PAPEL } as const;

export function DibujoBirrete({ ancho = 92 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[180, 160]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={90} y={150} rx={66} />
          <G transform="rotate(-6 88 60)">
            <Path d="M46 62v38c0 10 19 18 42 18s42-8 42-18V62z" fill="#1B2733" />
            <Path
              d="M82 24.5a14 14 0 0 1 12 0l64 29a5 5 0 0 1 0 9l-64 30a14 14 0 0 1-12 0l-64-30a5 5 0 0 1 0-9z"
              fill={t.noche}
            />
            <Linea d="M32 56l48-22" color="#FFFFFF" grosor={4} opacity={0.2} />
            <Linea d="M88 57l54 10v32" color="#E9A010" grosor={5} />
            <Circle cx="88" cy="57" r="6" fill={t.oro} />
            <Path d="M137 94h10l4 26a3 3 0 0 1-3 3.5h-12a3 3 0 0 1-3-3.5z" fill={t.oro} />
          </G>
          <G transform="rotate(9 72 130)">
            <Rect x="20" y="116" width="100" height="28" rx="14" fill={t.papel} />
            <Circle cx="106" cy="130" r="14" fill="#D3DCE3" />
            <Circle cx="106" cy="130" r="7" fill="#FFFFFF" />
            <Rect x="54" y="115" width="14" height="30" rx="3" fill="#DE3A2F" />
          </G>
        </>
      )}
    </Lienzo>
  );
}
