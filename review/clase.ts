// The one way in which a recorded class is changed.
import { useState } from 'react';
import { esDemo } from '@/core/demo';
import { perfilCargado, usePerfil } from '@/core/perfil';
import { esMia, type NotaClase, type SesionLocal } from '@/core/registros';
import { repo, useSesion } from '@/core/repo';
import { firmada } from '@/records/ficha';
import { toast } from '@/ui/ventanas/toast';

/** What changes, given the class as it is by then. Null: nothing. */
export type Cambio = (clase: SesionLocal) => Partial<SesionLocal> | null;

/**
 * Why a class can't be changed; null: it can. The server takes a class from its own teacher only, so what others
 * changed here would be lost.
 */
function candadoDe(clase: SesionLocal, yo: string | undefined): string | null {
  if (!yo || esMia(clase, yo)) return null;
  return firmada(clase.ficha)
    ? 'Clase firmada: solo su profesor cambia las faltas'
    : 'Esta clase la dio otro profesor: solo él puede cambiarla.';
}

/** Changes some fields of a class as it is stored now. False: it may not be changed, or is gone. */
export function cambiarClase(id: string, cambio: Cambio): boolean {
  const clase = repo.obtenerSesion(id);
  if (!clase || candadoDe(clase, perfilCargado()?.id)) return false;
  const cambios = cambio(clase);
  if (cambios) repo.guardarSesion({ ...clase, ...cambios });
  return true;
}

export type Revision = ReturnType<typeof useRevision>;

/** A class for a screen that reviews it. The tour's sample class changes only there. */
export function useRevision(id: string) {
  const guardada = useSesion(id);
  const yo = usePerfil()?.id;
  const [probado, probar] = useState<Partial<SesionLocal>>({});
  const demo = esDemo(id);
  const clase = guardada && demo ? { ...guardada, ...probado } : guardada;
  const candado = clase && candadoDe(clase, yo);

  return {
    clase,
    candado,
    /** The class as it is by now, for what took a while. */
    leer: () => (demo ? clase : repo.obtenerSesion(id)),
    /** Says so when the class can't be changed. */
    cambiar(cambio: Cambio): boolean {
      if (candado) toast(candado, 'aviso');
      if (!guardada || candado) return false;
      if (!demo) return cambiarClase(id, cambio);
      probar((antes) => ({ ...antes, ...cambio({ ...guardada, ...antes }) }));
      return true;
    },
    /** A note is a record of its own: a colleague's class may get its first one. */
    anotar(nota: NotaClase): void {
      if (demo) probar((antes) => ({ ...antes, nota }));
      else repo.guardarNota(id, nota);
    },
  };
}
