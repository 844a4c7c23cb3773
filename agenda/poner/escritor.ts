import { useState } from 'react';
import { type EscritorDeAgenda } from '@/agenda/datos/escritura';
import { opcionesPropia } from '@/agenda/datos/opciones';
import { permisosAgenda } from '@/agenda/datos/permisos';
import { useCarga } from '@/core/carga';
import { useModulos } from '@/core/modulos';
import { usePerfil } from '@/core/perfil';
import { type Profesor, profesoresPara } from '@/records/profesores';

const NADIE: readonly Profesor[] = [];

/** Whose agenda a tool writes into. Heads may choose; `aid` and `profesor` come with the tool's address. */
export function useEscritor({ aid: pedida, profesor: pedido }: { aid?: string; profesor?: string }) {
  const perfil = usePerfil();
  const modulos = useModulos();
  const [elegido, setProfesor] = useState(pedido);

  const aid = pedida ?? perfil?.autoescuela_id ?? null;
  const dirige = !!aid && !!perfil?.dirige.includes(aid);
  const { datos, fallo, recargar } = useCarga(async () => (aid && dirige ? profesoresPara(aid) : NADIE), [aid, dirige]);
  const profesores = datos ?? NADIE;

  const suya = perfil && (!dirige || perfil.autoescuela_id === aid);
  const profesor = elegido ?? (suya ? perfil.id : profesores[0]?.id) ?? null;
  const escritor: EscritorDeAgenda | null = aid && profesor ? { aid, profesor, dirige } : null;
  return {
    perfil,
    aid,
    dirige,
    profesor,
    setProfesor,
    profesores,
    permisos: permisosAgenda(modulos, dirige),
    escritor,
    nombreProfesor: nombreDe(profesores, profesor, perfil?.id),
    /** The school's teachers could not be read. */
    fallo,
    recargar,
  };
}

export const nombreDe = (profesores: readonly Profesor[], profesor: string | null, yo: string | undefined): string =>
  profesor && profesor === yo ? 'Tú' : (profesores.find(({ id }) => id === profesor)?.nombre ?? '');

/** What the tool offers for that agenda. */
export const useOpciones = (aid: string | null, profesor: string | null) =>
  useCarga(async () => (aid && profesor ? opcionesPropia(aid, profesor) : null), [aid, profesor]);
