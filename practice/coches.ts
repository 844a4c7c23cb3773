// The vehicles that a class can be given in, and what their odometers said last.
import { type Vehiculo } from '@/core/escuela';
import { escribirJSON, kv, leerJSON } from '@/core/kv';
import { perfilCargado } from '@/core/perfil';
import { type SesionLocal } from '@/core/registros';
import { supabase } from '@/core/supabase';
import { ultimoKm } from '@/records/km';

export type Coche = Pick<Vehiculo, 'id' | 'matricula' | 'modelo' | 'tipo'> &
  Readonly<{
    /** The teacher who usually drives it. */
    profesor_habitual_id: string | null;
  }>;

const COCHES = 'autoescuela:coches';
const ULTIMO = 'autoescuela:ultimoCoche';

/** Those of last time. */
export const cochesGuardados = (): readonly Coche[] => leerJSON<Coche[]>(COCHES, []);

/** The fleet of the school where the signed-in person teaches: heads can read other schools' too. */
export async function cargarCoches(): Promise<readonly Coche[]> {
  const escuela = perfilCargado()?.autoescuela_id;
  if (!escuela) return [];
  const { data } = await supabase
    .from('vehiculos')
    .select('id,matricula,modelo,profesor_habitual_id,tipo')
    .eq('autoescuela_id', escuela)
    .eq('activo', true)
    .order('matricula')
    .overrideTypes<Coche[], { merge: false }>();
  if (!data) return cochesGuardados();
  escribirJSON(COCHES, data);
  return data;
}

/** The teacher's usual one, else the last that was driven with this phone. */
export function cochePorDefecto(coches: readonly Coche[], profesor: string | undefined): string | null {
  const ultimo = kv.leer(ULTIMO);
  const suyo = profesor && coches.find((coche) => coche.profesor_habitual_id === profesor);
  return (suyo || coches.find(({ id }) => id === ultimo))?.id ?? null;
}

export function recordarCoche(id: string): void {
  kv.escribir(ULTIMO, id);
}

/** What its odometer said when its last class ended; if nobody knows, the last reading of this phone. */
export const kmDeCoche = (id: string | null, sesiones: readonly SesionLocal[]): number | null =>
  sesiones.find(({ vehiculoId, fin, ficha }) => id && vehiculoId === id && fin !== null && ficha?.kmFinal != null)
    ?.ficha?.kmFinal ?? ultimoKm();
