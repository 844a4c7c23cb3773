import { caja, letrero, trazo } from './dibujos/formas';
import { Lienzo } from './dibujos/Lienzo';

export function IconoPodio({ size = 28 }: { size?: number }) {
  return (
    <Lienzo size={size}>
      {caja(2, 11, 6.5, 10, 1.2, '#9AA4AE')}
      {caja(8.75, 6, 6.5, 15, 1.2, '#D4A21A')}
      {caja(15.5, 13.5, 6.5, 7.5, 1.2, '#B87333')}
      {letrero('2', 5.25, 17.8, 6)}
      {letrero('1', 12, 13.2, 6)}
      {letrero('3', 18.75, 19.3, 6)}
      {trazo('M2 21.5h20', undefined, 1.6)}
    </Lienzo>
  );
}
