import { type Tablas } from './esquema';
import { crearMemoria, useMemoria } from './memoria';
import { type Modulos } from './modulos';
import { usePerfil } from './perfil';
import { supabase } from './supabase';

/** What a school's office has set. What it never touched is absent. */
export type AjustesEscuela = Readonly<{
  modulos?: Modulos | null;
  /** How classes are counted. */
  clases?: { por?: string; minutos?: number | null } | null;
  /** In minutes. The last two may have been typed. */
  agenda?: Readonly<{
    duraciones?: readonly number[] | null;
    defecto?: number | null;
    margen?: number | string | null;
    examen?: number | string | null;
  }> | null;
  /** The rules for students who book by themselves. */
  reservas?: Readonly<
    Partial<Record<'antelacion_horas' | 'dias_vista' | 'por_semana' | 'a_la_vez' | 'anular_horas', number | string>>
  > | null;
  /** The planner's own. */
  borrador?: unknown;
  /** How the authority has the school registered. */
  ficha?: Readonly<{
    numero?: string;
    seccion?: string;
    /** Check digit. */
    dc?: string;
    direccion?: string;
    cp?: string;
    poblacion?: string;
  }> | null;
}>;

export type EscuelaConAjustes = Readonly<Pick<Tablas['autoescuelas'], 'nombre' | 'ajustes'>>;

export const pedirEscuela = (id: string) =>
  supabase.from('autoescuelas').select('nombre,estado,ajustes').eq('id', id).maybeSingle();

/** Schools by id, with their settings. */
export const escuelas = crearMemoria<EscuelaConAjustes>({
  clave: (id) => `ae_escuela:${id}`,
  pedir: async (id) => (await pedirEscuela(id)).data ?? undefined,
});

/** The school where the signed-in person teaches; undefined while nothing is known of it. */
export const useMiEscuela = (): EscuelaConAjustes | undefined =>
  useMemoria(escuelas, usePerfil()?.autoescuela_id).datos;
