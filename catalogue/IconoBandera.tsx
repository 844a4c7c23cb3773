import { caja, forma, trazo } from './dibujos/formas';
import { Lienzo } from './dibujos/Lienzo';

const CUADROS =
  'M6 4h3.25v3H6zm6.5 0h3.25v3H12.5zM9.25 7h3.25v3H9.25zm6.5 0H19v3h-3.25zM6 10h3.25v3H6zm6.5 0h3.25v3H12.5z';

/** A chequered flag. */
export function IconoBandera({ size = 22, color = '#FFFFFF' }: { size?: number; color?: string }) {
  return (
    <Lienzo size={size}>
      {trazo('M6 21V3.5', color)}
      {caja(6, 4, 13, 9, 1, 'none', color, 1.6)}
      {forma(CUADROS, color)}
    </Lienzo>
  );
}
