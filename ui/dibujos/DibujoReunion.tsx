import { Circle, Path, Rect } from 'react-native-svg';
import { HojaCalendario } from './HojaCalendario';
import { Lienzo, METAL, PAPEL, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = { papel: PAPEL, metal: METAL, violeta: ['#A27BF2', '#6A3FD0'], azul: ['#4FB0E6', '#1F74A8'] } as const;

export function DibujoReunion({ ancho = 92 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[200, 180]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={100} y={168} rx={76} />
          <HojaCalendario papel={t.papel} cabecera={t.violeta} metal={t.metal} marcados={[1, 6]} color="#7D4CDB" />
          <Circle cx="154" cy="130" r="34" fill={t.azul} />
          <Rect x="134" y="118" width="27" height="24" rx="7" fill="#FFFFFF" />
          <Path d="M164 127l8-6a2 2 0 0 1 3.2 1.6v14.8a2 2 0 0 1-3.2 1.6l-8-6z" fill="#FFFFFF" />
        </>
      )}
    </Lienzo>
  );
}
