import { Circle, Path, Rect } from 'react-native-svg';
import { GRIS, Lienzo, METAL, PAPEL, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = { verde: ['#55CC7E', '#22A04A'], papel: PAPEL, metal: METAL } as const;

export function DibujoCredencial({ ancho = 76 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[160, 170]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={80} y={162} rx={48} />
          <Path d="M80 46l31-29" stroke="#1B8039" strokeWidth="12" />
          <Path d="M80 46L50 18a6 6 0 0 1 4-10h52a6 6 0 0 1 4 10" stroke={t.verde} strokeWidth="12" fill="none" />
          <Rect x="28" y="52" width="104" height="106" rx="18" fill={t.papel} />
          <Rect x="62" y="60" width="36" height="8" rx="4" fill="#A3B0BA" />
          <Rect x="69" y="38" width="22" height="27" rx="7" fill={t.metal} />
          <Circle cx="80" cy="98" r="23" fill="#D5F1DD" />
          <Circle cx="80" cy="92" r="8" fill={t.verde} />
          <Path d="M64.5 115a15.5 12 0 0 1 31 0 23 23 0 0 1-31 0z" fill={t.verde} />
          <Rect x="50" y="129" width="60" height="8" rx="4" fill={GRIS} />
          <Rect x="60" y="142" width="40" height="7" rx="3.5" fill={GRIS} />
        </>
      )}
    </Lienzo>
  );
}
