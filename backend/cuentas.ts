import { randomUUID } from 'node:crypto';
import { Negado } from './acciones';
import { type Consulta } from './base';
import { cifrarClave, claveProvisional } from './claves';

export interface Persona {
  rol: 'admin' | 'profesor' | 'alumno' | 'gestion';
  nombre: string;
  apellidos?: string | null;
  email?: string | null;
  /** Where the person teaches. */
  escuela?: string | null;
  /** What the user name is made from, when not from the person's own. */
  usuario?: readonly [string, string];
}

/** What the person needs to sign in. The password is nowhere else in clear. */
export interface Acceso {
  id: string;
  nombre: string;
  nickname: string;
  password: string;
}

/** Not a name by themselves: "de la Fuente", "Autoescuela El Puente". */
const PARTICULAS = ['de', 'del', 'la', 'las', 'los', 'el', 'y', 'autoescuela'];

/** The first real word in plain letters: "María Ángeles" gives "maria". */
const palabra = (texto: string): string => {
  const letras = texto
    .normalize('NFD')
    .toLowerCase()
    .replace(/[^a-z ]/g, '');
  return letras.split(' ').find((parte) => parte && !PARTICULAS.includes(parte)) ?? '';
};

async function usuarioLibre(sql: Consulta, nombre: string, apellidos: string): Promise<string> {
  const base = [palabra(nombre), palabra(apellidos)].filter(Boolean).join('.') || 'usuario';
  const filas = await sql('select lower(nickname) as usuario from perfiles where starts_with(lower(nickname), $1)', [
    base,
  ]);
  const ocupados = new Set(filas.map(({ usuario }) => usuario));
  let libre = base;
  for (let n = 2; ocupados.has(libre); n++) libre = base + n;
  return libre;
}

/** Every account needs an address; who has none gets one that no mail reaches. */
const inventado = (perfil: string) => `${perfil}@cuentas.invalid`;

export async function crearCuenta(sql: Consulta, persona: Persona): Promise<Acceso> {
  const { rol, nombre, apellidos, email, escuela, usuario = [nombre, apellidos ?? ''] } = persona;
  const [perfil, password] = [randomUUID(), claveProvisional()];
  const nickname = await usuarioLibre(sql, ...usuario);
  const completo = [nombre, apellidos].filter(Boolean).join(' ');
  await sql('insert into auth.users (id, email, encrypted_password) values ($1, $2, $3)', [
    perfil,
    inventado(perfil),
    await cifrarClave(password),
  ]);
  await sql(
    `insert into perfiles (id, rol, nombre, nombre_pila, apellidos, nickname, autoescuela_id, debe_cambiar_clave)
     values ($1, $2, $3, $4, $5, $6, $7, true)`,
    [perfil, rol, completo, nombre, apellidos || null, nickname, escuela || null],
  );
  if (email) await ponerCorreo(sql, perfil, email);
  return { id: perfil, nombre: completo, nickname, password };
}

/** A new provisional password. Open sessions go on: a phone that is signed out loses what it has not sent. */
export async function renovarClave(sql: Consulta, perfil: string): Promise<string> {
  const password = claveProvisional();
  await sql('update auth.users set encrypted_password = $2 where id = $1', [perfil, await cifrarClave(password)]);
  await sql('update perfiles set debe_cambiar_clave = true where id = $1', [perfil]);
  return password;
}

/** Why an account can't have this address; nothing when it can. */
export async function reparoDeCorreo(sql: Consulta, perfil: string, email: string): Promise<string | undefined> {
  if (!/^\S+@\S+\.\S+$/.test(email)) return 'Ese correo no es válido.';
  const [otra] = await sql('select id from auth.users where lower(email) = lower($2) and id <> $1', [perfil, email]);
  return otra && 'Ya hay una cuenta con ese correo.';
}

/** The contact address, with which the person can sign in too; "" takes it away. */
export async function ponerCorreo(sql: Consulta, perfil: string, email: string): Promise<void> {
  const reparo = email && (await reparoDeCorreo(sql, perfil, email));
  if (reparo) throw new Negado(reparo);
  await sql('update perfiles set email_contacto = $2 where id = $1', [perfil, email || null]);
  await sql('update auth.users set email = $2 where id = $1', [perfil, email || inventado(perfil)]);
}

export async function ponerNombre(sql: Consulta, perfil: string, nombre: string, apellidos: string): Promise<void> {
  const completo = `${nombre} ${apellidos}`.trim();
  if (!completo) throw new Negado('El nombre no puede quedar vacío.');
  await sql('update perfiles set nombre = $2, nombre_pila = $3, apellidos = $4 where id = $1', [
    perfil,
    completo,
    nombre || null,
    apellidos || null,
  ]);
}

/** Leaves nothing. For people whom no class refers to. */
export async function borrarCuenta(sql: Consulta, perfil: string): Promise<void> {
  await sql('delete from admin_autoescuelas where admin_id = $1', [perfil]);
  await sql('delete from perfiles where id = $1', [perfil]);
  await sql('delete from auth.users where id = $1', [perfil]);
}
