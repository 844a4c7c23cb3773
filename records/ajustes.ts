import { useState } from 'react';
import { useCarga } from '@/core/carga';
import { usePerfil } from '@/core/perfil';
import { ajustesClasesGuardados, cargarAjustesClases } from './ajustesClases';
import { type AjustesClases } from './clases';

/** How the own school counts classes: at once as this phone last heard, then as the server says. */
export function useAjustesClases(): AjustesClases {
  const escuela = usePerfil()?.autoescuela_id;
  const [guardados] = useState(ajustesClasesGuardados);
  const { datos } = useCarga(async () => (escuela ? cargarAjustesClases(escuela) : null), [escuela]);
  return datos ?? guardados;
}
