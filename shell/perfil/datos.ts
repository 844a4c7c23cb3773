import { invocar } from '@/account/cuentas';
import { corregirPerfil, guardarMisDatosFicha, type PerfilUsuario } from '@/core/perfil';
import { capitalizarNombre } from '@/ui/texto/nombres';

/** What people change about themselves, as it stands in the form. */
export type Datos = Readonly<{ nombre: string; apellidos: string; dni: string; correo: string }>;

export function datosDe(perfil: PerfilUsuario | null): Datos {
  // Old profiles have the whole name in one.
  const [primero = '', ...resto] = perfil?.nombre.split(' ') ?? [];
  return {
    nombre: perfil?.nombre_pila || primero,
    apellidos: perfil?.nombre_pila ? (perfil.apellidos ?? '') : resto.join(' '),
    dni: perfil?.dni ?? '',
    correo: perfil?.email_contacto ?? '',
  };
}

/** Another address needs the password: one can sign in with it. Emptying it does not. */
export function cambiaCorreo(escrito: string, perfil: PerfilUsuario | null): boolean {
  const correo = escrito.trim().toLowerCase();
  return correo !== '' && correo !== perfil?.email_contacto?.toLowerCase();
}

export const SIN_PERFIL = 'Tu perfil no se ha cargado todavía. Inténtalo en un momento.';

/** Answers what went wrong, or null. */
export async function guardarDatos(perfil: PerfilUsuario | null, datos: Datos, clave: string): Promise<string | null> {
  if (!perfil) return SIN_PERFIL;
  const nombre = capitalizarNombre(`${datos.nombre} ${datos.apellidos}`);
  if (nombre.length < 2) return 'El nombre no puede quedar vacío.';
  const otroCorreo = cambiaCorreo(datos.correo, perfil);
  if (otroCorreo && !clave) return 'Escribe tu contraseña actual para cambiar el email.';

  const nombre_pila = capitalizarNombre(datos.nombre);
  const apellidos = capitalizarNombre(datos.apellidos);
  // The same address in other capitals goes as the server knows it.
  const email = otroCorreo || !datos.correo.trim() ? datos.correo.trim() : (perfil.email_contacto ?? '');
  const { error } = await invocar({
    accion: 'editar_mi_perfil',
    nombre,
    nombre_pila,
    apellidos,
    email,
    ...(otroCorreo && { clave_actual: clave }),
  });
  if (error !== null) return error;
  corregirPerfil({ nombre, nombre_pila, apellidos, email_contacto: email || null });
  return guardarMisDatosFicha(datos.dni.toUpperCase().replace(/[\s.-]/g, ''), perfil.firma);
}
