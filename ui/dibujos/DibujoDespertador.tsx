import { Circle, G, Path, Rect } from 'react-native-svg';
import { Lienzo, Linea, NARANJA, NOCHE, PAPEL, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = { naranja: NARANJA, papel: PAPEL, noche: NOCHE } as const;

export function DibujoDespertador({ ancho = 84 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[160, 160]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={80} y={148} rx={50} />
          <G transform="rotate(7 80 88)">
            <Linea d="M52 124l-9 16M108 124l9 16" color="#C46F08" grosor={11} />
            <Path d="M80 42V22" stroke="#C46F08" strokeWidth="8" />
            <Rect x="69" y="12" width="22" height="13" rx="6.5" fill={t.noche} />
            {[-40, 40].map((giro) => (
              <G key={giro} transform={`rotate(${giro} 80 88)`}>
                <Path d="M80 42V28" stroke="#C46F08" strokeWidth="8" />
                <Path d="M59 35a21 21 0 0 1 42 0 2 2 0 0 1-2 2H61a2 2 0 0 1-2-2z" fill={t.naranja} />
              </G>
            ))}
            <Circle cx="80" cy="88" r="50" fill={t.naranja} />
            <Linea d="M41 78a40 40 0 0 1 21-26" color="#FFFFFF" grosor={6} opacity={0.5} />
            <Circle cx="80" cy="88" r="37" fill={t.papel} />
            <Linea d="M80 59v5M80 112v5M51 88h5M104 88h5" color="#A3B0BA" grosor={5} />
            <Linea d="M66 75l14 13V69" color="#1B2733" grosor={6} />
            <Circle cx="80" cy="88" r="6" fill="#DE3A2F" />
          </G>
        </>
      )}
    </Lienzo>
  );
}
