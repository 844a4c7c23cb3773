import { Sf } from '@/ui/Sf';

const METALES = ['#D4A21A', '#9AA4AE', '#B87333'];
/** What a ranking row says aloud of its medal. */
export const NOMBRE_MEDALLA = ['medalla de oro', 'medalla de plata', 'medalla de bronce'];

/** The medal of a place, counted from 0. There is none after the third. */
export function Medalla({ puesto, size = 20 }: { puesto: number; size?: number }) {
  const color = METALES[puesto];
  return color ? <Sf name="medal.fill" size={size} color={color} /> : null;
}
