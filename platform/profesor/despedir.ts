import { invocar } from '@/account/cuentas';
import { confirmar } from '@/ui/ventanas/peticiones';
import { decirHecho } from '@/ui/ventanas/toast';

type Persona = Readonly<{
  que: 'profesor' | 'alumno';
  id: string;
  nombre: string;
  /** In every school: they decide whether the person can be deleted. */
  practicas: number;
  /** What happens to somebody without and with classes. */
  alEliminar: string;
  alDarDeBaja: string;
}>;

export const seConservan = (practicas: number): string =>
  practicas === 1 ? 'Su práctica se conserva.' : `Sus ${practicas} prácticas se conservan.`;

/**
 * Deletes somebody who has no classes. Anybody else leaves for good, which is asked twice, and the classes stay. Answers
 * whether the person has gone.
 */
export async function despedir({ que, id, nombre, practicas, alEliminar, alDarDeBaja }: Persona): Promise<boolean> {
  const ok = practicas ? 'Dar de baja' : 'Eliminar';
  const preguntar = (titulo: string, texto = '') => confirmar(titulo, texto, { ok, destructivo: true });
  const seguro = practicas
    ? (await preguntar(`¿Dar de baja a ${nombre}?`, alDarDeBaja)) &&
      (await preguntar(`Última confirmación: baja definitiva de ${nombre}`))
    : await preguntar(`¿Eliminar a ${nombre}?`, alEliminar);
  if (!seguro) return false;
  const { error } = await invocar({ accion: `${practicas ? 'baja' : 'eliminar'}_${que}`, [`${que}_id`]: id });
  return decirHecho(error, `${que === 'profesor' ? 'Profesor' : 'Alumno'} ${practicas ? 'dado de baja' : 'eliminado'}`);
}
