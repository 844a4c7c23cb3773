import { useEffect, useRef, useState } from 'react';
import { type EscritorDeAgenda, type ResultadoLote, textoSinConfirmar } from '@/agenda/datos/escritura';
import { opcionesPropia } from '@/agenda/datos/opciones';
import { permisosAgenda } from '@/agenda/datos/permisos';
import { programarAvisosClase } from '@/core/avisos';
import { useCarga } from '@/core/carga';
import { inicioDia } from '@/core/fechas';
import { useModulos } from '@/core/modulos';
import { useOcupado } from '@/core/ocupado';
import { usePerfil } from '@/core/perfil';
import { type Profesor, profesoresPara } from '@/records/profesores';
import { vibrar } from '@/ui/botones/vibrar';
import { avisar } from '@/ui/ventanas/peticiones';

const NADIE: readonly Profesor[] = [];

/** What comes with a tool's address. `dia`: the first instant of a day, in figures. */
export type ParametrosPoner = { aid?: string; profesor?: string; dia?: string; franja?: string };

/** The day that a tool is to open on, unless it is over. */
export function diaPedido(dia: string | undefined, ahora: number): number | null {
  const t = Number(dia);
  return t >= inicioDia(ahora) ? inicioDia(t) : null;
}

/** Whose agenda a tool writes into. Heads may choose; `aid` and `profesor` come with the tool's address. */
export function useEscritor({ aid: pedida, profesor: pedido }: ParametrosPoner) {
  const perfil = usePerfil();
  const modulos = useModulos();
  const [elegido, setProfesor] = useState(pedido);

  const aid = pedida ?? perfil?.autoescuela_id ?? null;
  const dirige = !!aid && !!perfil?.dirige.includes(aid);
  const { datos, cargando, fallo, recargar } = useCarga(
    async () => (aid && dirige ? profesoresPara(aid) : NADIE),
    [aid, dirige],
  );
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
    /** The school's teachers are on their way, or could not be read. */
    cargando,
    fallo,
    recargar,
  };
}

export const nombreDe = (profesores: readonly Profesor[], profesor: string | null, yo: string | undefined): string =>
  profesor && profesor === yo ? 'Tú' : (profesores.find(({ id }) => id === profesor)?.nombre ?? '');

/** What the tool offers for that agenda. */
export const useOpciones = (aid: string | null, profesor: string | null) =>
  useCarga(async () => (aid && profesor ? opcionesPropia(aid, profesor) : null), [aid, profesor]);

/**
 * What a tool needs before it can put anything: what it offers, and what the agenda holds already. `leer` answers the
 * latter for the time that `claves` name, null when it can't be read.
 */
export function useSitio<T>(
  { aid, profesor }: Pick<EscritorDeAgenda, 'aid' | 'profesor'>,
  leer: () => Promise<T | null>,
  claves: readonly number[],
) {
  const opciones = useOpciones(aid, profesor);
  const agenda = useCarga(leer, [aid, profesor, ...claves]);
  const cargando = opciones.cargando || agenda.cargando;
  return {
    opciones: opciones.datos,
    /** Null while it is read anew, too: what was there before would be offered or put a second time. */
    agenda: agenda.cargando || agenda.fallo ? null : agenda.datos,
    fallo: !cargando && (opciones.fallo || agenda.fallo),
    recargar() {
      if (opciones.fallo) opciones.recargar();
      agenda.recargar();
    },
  };
}

/** Writes several rows at once, for `DialogoResultado` to tell what became of them. `yo`: whose reminders follow. */
export function useLote<T>(yo: string, alAcabar: (hecho: ResultadoLote<T>) => void) {
  const [resultado, mostrar] = useState<ResultadoLote<T> | null>(null);
  const [ocupado, ocupar] = useOcupado();
  const alto = useRef<AbortController | null>(null);
  const abierta = useRef(false);
  useEffect(() => {
    abierta.current = true;
    return () => {
      abierta.current = false;
    };
  }, []);
  return {
    ocupado,
    resultado,
    /** Stops after what is done. What is on its way may still arrive. */
    cancelar: () => alto.current?.abort(),
    escribir: (lote: (alto: AbortSignal) => Promise<ResultadoLote<T>>) =>
      ocupar(async () => {
        alto.current = new AbortController();
        const hecho = await lote(alto.current.signal);
        vibrar(hecho.fallos.length ? 'aviso' : 'exito');
        mostrar(hecho);
        alAcabar(hecho);
        void programarAvisosClase(yo);
        // Whoever has left the screen meanwhile still has to hear of it.
        const [fallo] = hecho.fallos;
        if (!fallo || abierta.current) return;
        const dudas = textoSinConfirmar(hecho.fallos);
        avisar(dudas ? 'Sin respuesta' : 'No se ha podido poner todo en la agenda', dudas ?? fallo.error);
      }),
    cerrar: () => mostrar(null),
  };
}
