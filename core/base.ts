import { type SupabaseClient } from '@supabase/supabase-js';
import { type Ajenas, type Procedimientos, type Tablas } from './esquema';

/** The database as the client library wants it described. */
export type Base = { public: Esquema };

interface Esquema {
  Tables: { [T in keyof Tablas]: Tabla<T> };
  Views: Record<never, never>;
  Functions: { [P in keyof Procedimientos]: Procedimiento<P> };
}

type Tabla<T extends keyof Tablas> = {
  Row: Tablas[T];
  // The server fills in much of a new row, and says what is missing.
  Insert: Partial<Tablas[T]>;
  Update: Partial<Tablas[T]>;
  Relationships: T extends keyof Ajenas ? Relaciones<Ajenas[T]> : [];
};

type Relaciones<A extends [columna: string, tabla: string][]> = {
  [I in keyof A]: {
    foreignKeyName: string;
    columns: [A[I][0]];
    referencedRelation: A[I][1];
    referencedColumns: ['id'];
  };
};

type Procedimiento<P extends keyof Procedimientos> = {
  // PostgreSQL takes null for any argument.
  Args: Parameters<Procedimientos[P]> extends [infer Con] ? { [A in keyof Con]: Con[A] | null } : never;
  Returns: ReturnType<Procedimientos[P]>;
};

export type Cliente = SupabaseClient<Base>;

/** A row of what a procedure answers. */
export type FilaDe<P extends keyof Procedimientos> =
  ReturnType<Procedimientos[P]> extends (infer Fila)[] ? Fila : never;
