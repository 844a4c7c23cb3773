import { Redirect } from 'expo-router';
import { esJefe, usePerfil } from '@/core/perfil';
import { Pila } from './Pila';

/** The stack of a school's management, for its heads only. */
export function PilaAutoescuela() {
  const yo = usePerfil();
  if (!yo) return null;
  return esJefe(yo) ? <Pila /> : <Redirect href="/" />;
}
