// The vehicles that a class can be given in, and what their odometers said last.
import { type Vehiculo } from '@/core/escuela';
import { kv } from '@/core/kv';
import { crearMemoria } from '@/core/memoria';
import { type SesionLocal } from '@/core/registros';
import { supabase } from '@/core/supabase';
import { cocheDeUltimoKm, ultimoKm } from '@/records/km';

export type Coche = Pick<Vehiculo, 'id' | 'matricula' | 'modelo' | 'tipo'> &
  Readonly<{
    /** The teacher who usually drives it. */
    profesor_habitual_id: string | null;
  }>;

const ULTIMO = 'autoescuela:ultimoCoche';

/** The fleet of a school. */
export const cochesDeEscuela = crearMemoria<readonly Coche[]>({
  clave: (escuela) => `autoescuela:coches:${escuela}`,
  pedir: async (escuela) => {
    const { data } = await supabase
      .from('vehiculos')
      .select('id,matricula,modelo,profesor_habitual_id,tipo')
      .eq('autoescuela_id', escuela)
      .eq('activo', true)
      .order('matricula');
    return data ?? undefined;
  },
});

/** The teacher's usual one, else the last that was driven with this phone. */
export function cochePorDefecto(coches: readonly Coche[], profesor: string | undefined): string | null {
  const ultimo = kv.leer(ULTIMO);
  const suyo = profesor && coches.find((coche) => coche.profesor_habitual_id === profesor);
  return (suyo || coches.find(({ id }) => id === ultimo))?.id ?? null;
}

export function recordarCoche(id: string): void {
  kv.escribir(ULTIMO, id);
}

/** An odometer as a class left it. */
type Lectura = Readonly<{ km: number; inicio: number }>;

/** The classes of a car among which a reading is looked for. */
const ULTIMAS = 10;

/** By the server, which also knows the colleague who has just left the car. Null: no answer, or nobody ever noted it. */
export async function lecturaEnServidor(coche: string): Promise<Lectura | null> {
  const { data } = await supabase
    .from('sesiones')
    .select('inicio,ficha')
    .eq('vehiculo_id', coche)
    .not('fin', 'is', null)
    .order('inicio', { ascending: false })
    .limit(ULTIMAS);
  for (const { inicio, ficha } of data ?? []) {
    if (ficha?.kmFinal != null) return { km: ficha.kmFinal, inicio: Date.parse(inicio) };
  }
  return null;
}

/**
 * What the odometer of a car said when its last class ended, here or by the server. If nobody knows, the last reading of
 * this phone, unless it is or may be another vehicle's: `elegible` tells that the class has vehicles to choose from.
 * `sesiones`: the newest first.
 */
export function kmDeCoche(
  coche: string | null,
  sesiones: readonly SesionLocal[],
  enServidor: Lectura | null,
  elegible: boolean,
): number | null {
  const ultima = sesiones.find(
    ({ vehiculoId, fin, ficha }) => coche && vehiculoId === coche && fin !== null && ficha?.kmFinal != null,
  );
  const masTarde = enServidor && !(ultima && ultima.inicio >= enServidor.inicio);
  const leidoEn = cocheDeUltimoKm();
  const delMovil = (leidoEn ? leidoEn === coche : !elegible) ? ultimoKm() : null;
  return (masTarde ? enServidor.km : ultima?.ficha?.kmFinal) ?? delMovil;
}
