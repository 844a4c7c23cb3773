import { normalizar } from '@/ui/texto/nombres';

type Nombrado = Readonly<{ nombre: string; apellidos?: string | null }>;

/** Names in search form. Making it for a whole school at every letter would be felt. */
const plegados = new WeakMap<Nombrado, string>();

function plegado(alumno: Nombrado): string {
  let nombre = plegados.get(alumno);
  if (nombre === undefined) {
    nombre = normalizar(`${alumno.nombre} ${alumno.apellidos ?? ''}`);
    plegados.set(alumno, nombre);
  }
  return nombre;
}

/** Each word of the query stands somewhere in the student's name, whatever the order: "pena iv" is Iván Peña. */
export function coincide(alumno: Nombrado, consulta: string): boolean {
  const nombre = plegado(alumno);
  return normalizar(consulta)
    .split(/\s+/)
    .every((palabra) => nombre.includes(palabra));
}
