import { atender, escuelaMia, Negado, soloPlataforma, type Llamada } from '@/backend/acciones';
import { crearCuenta, renovarClave } from '@/backend/cuentas';

/** The account of a school's office: it keeps the agenda and the students, but does not teach. */
export const oficina = atender({
  async crear(llamada) {
    const { sql } = llamada;
    const { escuela, perfil, usuario } = await cuentaDe(llamada);
    if (perfil) {
      await sql(`update perfiles set estado = 'activo' where id = $1`, [perfil]);
      await sql('update auth.users set banned_until = null where id = $1', [perfil]);
      return { usuario, password: await renovarClave(sql, perfil) };
    }
    const [fila] = await sql('select nombre from autoescuelas where id = $1', [escuela]);
    const nueva = await crearCuenta(sql, {
      rol: 'gestion',
      nombre: 'Oficina',
      usuario: ['Oficina', fila?.nombre ?? ''],
    });
    await sql('insert into admin_autoescuelas (admin_id, autoescuela_id) values ($1, $2)', [nueva.id, escuela]);
    return { usuario: nueva.nickname, password: nueva.password };
  },

  /** Unlike elsewhere the open sessions end: whoever left the office must be out. */
  async clave(llamada) {
    const { perfil, usuario } = await cuentaDe(llamada);
    if (!perfil) throw new Negado('Esta autoescuela no tiene cuenta de oficina.');
    await llamada.sql('delete from auth.sessions where user_id = $1', [perfil]);
    return { usuario, password: await renovarClave(llamada.sql, perfil) };
  },

  async desactivar(llamada) {
    const { perfil } = await cuentaDe(llamada);
    if (perfil) await llamada.sql('select privado.cerrar_cuenta($1)', [perfil]);
    return {};
  },
});

async function cuentaDe(llamada: Llamada) {
  await soloPlataforma(llamada);
  const escuela = await escuelaMia(llamada);
  const [fila] = await llamada.sql(
    `select p.id, p.nickname from perfiles p join admin_autoescuelas d on d.admin_id = p.id
     where d.autoescuela_id = $1 and p.rol = 'gestion'`,
    [escuela],
  );
  return { escuela, perfil: fila?.id, usuario: fila?.nickname };
}
