import { Circle, Path, Rect } from 'react-native-svg';
import { GRIS, Lienzo, Linea, PAPEL, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = {
  noche: ['#3B4C59', '#1A2731'],
  papel: PAPEL,
  rosa: ['#FF9DBB', '#E2507F'],
  verde: ['#4FD07E', '#1E9C4F'],
} as const;

export function DibujoTelefono({ ancho = 86 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[180, 170]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={90} y={161} rx={46} />
          <Linea
            d="M36 58a38 38 0 0 0 0 46M18 46a60 60 0 0 0 0 70M144 58a38 38 0 0 1 0 46M162 46a60 60 0 0 1 0 70"
            color="#F6A821"
            grosor={8}
          />
          <Rect x="50" y="8" width="80" height="150" rx="19" fill={t.noche} />
          <Rect x="57" y="15" width="66" height="136" rx="13" fill={t.papel} />
          <Circle cx="90" cy="52" r="21" fill={t.rosa} />
          <Path
            d="M78 52l10.5-9.5a2.2 2.2 0 0 1 3 0L102 52h-3v9a2 2 0 0 1-2 2h-4v-7h-6v7h-4a2 2 0 0 1-2-2v-9z"
            fill="#FFFFFF"
          />
          <Linea d="M72 86h36M80 99h20" color={GRIS} grosor={7} />
          <Circle cx="90" cy="127" r="15" fill={t.verde} />
          <Path
            d="M84.3 121l3-.6 1.9 4.2-2 1.8a11 11 0 0 0 4.8 4.8l1.8-2 4.2 1.9-.6 3c-7.3.6-13.7-5.8-13.1-13.1z"
            stroke="#FFFFFF"
            strokeWidth="1.5"
            strokeLinejoin="round"
            fill="#FFFFFF"
          />
        </>
      )}
    </Lienzo>
  );
}
