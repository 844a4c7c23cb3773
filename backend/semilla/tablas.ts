import { type Consulta } from '@/backend/base';

/** Rows for one table. The first one names the columns. */
export type Tabla = [nombre: string, filas: object[]];

/** One statement per table: the database itself reads the rows from their JSON, which also keeps `json` as written. */
export async function insertar(sql: Consulta, [nombre, filas]: Tabla): Promise<void> {
  const [primera] = filas;
  if (!primera) return;
  const columnas = Object.keys(primera).join(', ');
  await sql(
    `insert into ${nombre} (${columnas})
     select ${columnas} from json_populate_recordset(null::${nombre}, $1::json)`,
    [filas],
  );
}
