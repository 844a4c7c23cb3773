// When the examiner fails a candidate.
import { type Gravedad } from '@/core/registros';
import { habitoDe } from './habitos';

export type Baremo = Readonly<{ L: number; D: number; E: number; apto: boolean; motivo: string | null }>;

type Apuntada = { gravedad: Gravedad | '' | null };

/** On the road. Each habit counts as one fault more. */
export const baremo = (faltas: readonly Apuntada[], habitos: readonly string[] = []): Baremo =>
  calificar([...faltas.map((f) => f.gravedad), ...habitos.map((codigo) => habitoDe(codigo)?.gravedad)], 5, 10);

/** On the closed track. */
export const baremoPista = (faltas: readonly Apuntada[]): Baremo =>
  calificar(
    faltas.map((f) => f.gravedad),
    2,
    4,
  );

/** `conDeficiente`: light faults that fail beside a deficient one; `solas`: without any other. */
function calificar(gravedades: readonly (Apuntada['gravedad'] | undefined)[], conDeficiente: number, solas: number) {
  const cuantas = (g: Gravedad) => gravedades.filter((gravedad) => gravedad === g).length;
  const [L, D, E] = [cuantas('L'), cuantas('D'), cuantas('E')];
  let motivo: string | null = null;
  if (E > 0) motivo = E === 1 ? '1 eliminatoria' : `${E} eliminatorias`;
  else if (D > 1) motivo = `${D} deficientes`;
  else if (D === 1 && L >= conDeficiente) motivo = `1 deficiente y ${L} leves`;
  else if (L >= solas) motivo = `${L} leves`;
  return { L, D, E, apto: motivo === null, motivo };
}
