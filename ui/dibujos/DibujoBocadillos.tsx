import { Circle, Path } from 'react-native-svg';
import { Lienzo, Linea, PAPEL, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = { papel: PAPEL, coral: ['#FF9473', '#E2502F'] } as const;

export function DibujoBocadillos({ ancho = 92 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[180, 160]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={84} y={150} rx={62} />
          <Path
            d="M86 14h58a24 24 0 0 1 24 24v24a24 24 0 0 1-16 22.6V101a3 3 0 0 1-5 2.2L128 86H86a24 24 0 0 1-24-24V38a24 24 0 0 1 24-24z"
            fill={t.papel}
          />
          {[95, 115, 135].map((x) => (
            <Circle key={x} cx={x} cy="42" r="6" fill="#A3B0BA" />
          ))}
          <Path
            d="M36 56h66a24 24 0 0 1 24 24v20a24 24 0 0 1-24 24H58l-20 18.2a3 3 0 0 1-5-2.2v-16.2A24 24 0 0 1 12 100V80a24 24 0 0 1 24-24z"
            fill={t.coral}
          />
          <Linea d="M24 80a13 13 0 0 1 13-13h10" color="#FFFFFF" grosor={5} opacity={0.35} />
          <Linea d="M40 84h58M40 100h36" color="#FFFFFF" grosor={8} />
        </>
      )}
    </Lienzo>
  );
}
