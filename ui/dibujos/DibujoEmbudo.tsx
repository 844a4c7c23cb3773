import { Circle, Ellipse, Path } from 'react-native-svg';
import { Lienzo, Linea, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = {
  azul: ['#4FB0E6', '#2585B4'],
  ambar: ['#FFC94D', '#F59E0B'],
  rosa: ['#FF9DBB', '#E2507F'],
  violeta: ['#A27BF2', '#6A3FD0'],
  verde: ['#4FD07E', '#1E9C4F'],
} as const;

export function DibujoEmbudo({ ancho = 72 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[180, 160]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={90} y={152} rx={30} />
          <Ellipse cx="90" cy="54" rx="66" ry="17" fill="#4FB0E6" />
          <Ellipse cx="90" cy="54" rx="56" ry="11" fill="#1F74A8" />
          <Circle cx="66" cy="50" r="13" fill={t.ambar} />
          <Circle cx="84" cy="18" r="13" fill={t.rosa} />
          <Circle cx="114" cy="40" r="13" fill={t.violeta} />
          <Path
            d="M24 54a66 17 0 0 0 4 6l48 44v20a6 6 0 0 0 6 6h16a6 6 0 0 0 6-6v-20l48-44a66 17 0 0 0 4-6h-10a56 11 0 0 1-112 0z"
            fill={t.azul}
          />
          <Linea d="M58 80l26 24v10" color="#FFFFFF" grosor={5} opacity={0.3} />
          <Circle cx="90" cy="141" r="11" fill={t.verde} />
        </>
      )}
    </Lienzo>
  );
}
