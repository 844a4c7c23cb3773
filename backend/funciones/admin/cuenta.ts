import { Negado, texto, type Accion, type Llamada } from '@/backend/acciones';
import { cifrarClave, esClave } from '@/backend/claves';
import { ponerCorreo, ponerNombre } from '@/backend/cuentas';

/** What everybody does to the own account. */
export const cuenta: Record<string, Accion> = {
  /** The session goes on, on this phone and on others. */
  async cambiar_mi_clave(llamada) {
    const { sql, yo, datos } = llamada;
    const nueva = String(datos.clave_nueva ?? '');
    await exigirClave(llamada);
    if (nueva.length < 10) throw new Negado('La contraseña debe tener al menos 10 caracteres.');
    if (nueva === datos.clave_actual) throw new Negado('La contraseña nueva tiene que ser distinta de la actual.');
    await sql('update auth.users set encrypted_password = $2 where id = $1', [yo, await cifrarClave(nueva)]);
    await sql('update perfiles set debe_cambiar_clave = false where id = $1', [yo]);
    return {};
  },

  /** Who finds an open phone must not be able to sign in from elsewhere: a new address needs the password. */
  async editar_mi_perfil(llamada) {
    const { sql, yo, datos } = llamada;
    await ponerNombre(sql, yo, texto(llamada, 'nombre_pila'), texto(llamada, 'apellidos'));
    const [perfil] = await sql('select email_contacto as email from perfiles where id = $1', [yo]);
    const email = texto(llamada, 'email');
    if (datos.email === undefined || email === (perfil?.email ?? '')) return {};
    if (email) await exigirClave(llamada);
    await ponerCorreo(sql, yo, email);
    return {};
  },
};

async function exigirClave({ sql, yo, datos }: Llamada): Promise<void> {
  const [fila] = await sql('select encrypted_password as clave from auth.users where id = $1', [yo]);
  if (!(await esClave(String(datos.clave_actual ?? ''), fila?.clave ?? '')))
    throw new Negado('La contraseña actual no es correcta.');
}
