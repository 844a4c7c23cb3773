import { G, Path, Rect } from 'react-native-svg';
import { GRIS, Lienzo, Linea, NOCHE, PAPEL, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = {
  papel: PAPEL,
  ambar: ['#FFC255', '#EE8E12'],
  rojo: ['#FF7A62', '#D93A2B'],
  noche: NOCHE,
  cristal: ['#BFE3F7', '#4FA3D4'],
} as const;

export function DibujoHabitos({ ancho = 118 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[180, 160]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={80} y={150} rx={62} />
          <G transform="rotate(-5 66 80)">
            <Rect x="16" y="14" width="100" height="128" rx="16" fill={t.papel} />
            {[30, 66, 102].map((y) => (
              <G key={y}>
                <Rect x="30" y={y} width="22" height="22" rx="7" fill={t.ambar} />
                <Linea d={`M36 ${y + 11.5}l4 4 7-8`} color="#FFFFFF" grosor={4} />
                <Linea d={`M64 ${y + 11}h36`} color={GRIS} grosor={8} />
              </G>
            ))}
          </G>
          <G transform="rotate(-6 124 100)">
            <Path d="M124 84V60" stroke="#34495C" strokeWidth="10" />
            <Rect x="104" y="48" width="40" height="13" rx="6.5" fill={t.noche} />
            <Path
              d="M88.3 78L159.7 78A16 16 0 0 1 175.5 96.2L173.9 108.2A16 16 0 0 1 158 122L90 122A16 16 0 0 1 74.1 108.2L72.5 96.2A16 16 0 0 1 88.3 78Z"
              fill={t.rojo}
            />
            <Path
              d="M89.6 86L158.4 86A9 9 0 0 1 167.3 96.4L165.7 106.4A9 9 0 0 1 156.8 114L91.2 114A9 9 0 0 1 82.3 106.4L80.7 96.4A9 9 0 0 1 89.6 86Z"
              fill={t.cristal}
            />
            <Path d="M106 86h16l-12 28H94z" fill="#FFFFFF" opacity="0.45" />
          </G>
        </>
      )}
    </Lienzo>
  );
}
