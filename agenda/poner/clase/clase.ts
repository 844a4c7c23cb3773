import { useState } from 'react';
import { type PermisosDeAgenda } from '@/agenda/datos/permisos';
import { guardarHueco, ponerAlumno, yaEsta } from '@/agenda/datos/escritura';
import { franjasPropias } from '@/agenda/datos/franjas';
import { type HoraLibre, horasLibres } from '@/agenda/modelo/huecos';
import { MINUTO, type Tramo } from '@/agenda/modelo/tramos';
import { diaPedido, type ParametrosPoner, useSitio } from '@/agenda/poner/escritor';
import { type Franja } from '@/core/agenda';
import { useAhora } from '@/core/ahora';
import { programarAvisosClase } from '@/core/avisos';
import { leerHora } from '@/core/escrito';
import { deYmdES, inicioDia, inicioMes, ymdES } from '@/core/fechas';
import { useOcupado } from '@/core/ocupado';
import { vibrar } from '@/ui/botones/vibrar';
import { avisar } from '@/ui/ventanas/peticiones';

/** A class with a student, or a slot that is filled later. */
export type Modo = 'clase' | 'hueco';

/** What is about to be put, or has been. `franja`: the free slot that it goes into, none for another hour. */
export type Propuesta = Tramo & Readonly<{ modo: Modo; alumno?: { id: string; nombre: string }; franja?: Franja }>;

/** What the hours of a day's clock say: the instant, null while nothing can be read. */
const enDia = (dia: number | null, escrita: string | null): number | null => {
  const minutos = leerHora(escrita ?? '');
  return dia === null || minutos === null ? null : deYmdES(ymdES(dia), minutos);
};

type Minutos = { elegidos: number | null; /** Typed, while "Otra" is on. */ escritos: string | null };
const OTROS_MINUTOS = { min: 5, max: 600 };

/** One class or one slot, from the day to the answer of the server. */
export function useClaseNueva(yo: string, aid: string, permisos: PermisosDeAgenda, params: ParametrosPoner) {
  const ahora = useAhora();
  const pedido = diaPedido(params.dia, ahora);
  const [querido, querer] = useState<Modo>('clase');
  const modo = !permisos.alumnos ? 'hueco' : !permisos.huecos ? 'clase' : querido;
  const [mes, mostrarMes] = useState(() => inicioMes(pedido ?? ahora));
  const [dia, ponerDia] = useState(pedido);
  const [{ elegidos, escritos }, ponerMinutos] = useState<Minutos>({ elegidos: null, escritos: null });
  /** A free hour, by its slot and its start: the slot itself may have a new version by now. */
  const [hora, ponerHora] = useState<{ franja: string; inicio: number } | null>(null);
  /** The start at another hour, null while that is off. */
  const [otraHora, escribirHora] = useState<string | null>(null);
  const [alumno, ponerAlumnoElegido] = useState<string | null>(null);
  const [horario, escribirHorario] = useState({ de: '', a: '' });

  const { opciones, agenda, fallo, recargar } = useSitio(
    { aid, profesor: yo },
    () => franjasPropias(yo, mes, inicioMes(mes, 1)),
    [mes],
  );
  const minutos = elegidos ?? opciones?.defecto ?? 0;
  const horas = agenda ? horasLibres(agenda, minutos, opciones?.margen ?? 0, ahora) : [];

  const elegida = horas.find(({ franja, inicio }) => franja.id === hora?.franja && inicio === hora.inicio);

  function elegirHora(cual: HoraLibre | null) {
    ponerHora(cual && { franja: cual.franja.id, inicio: cual.inicio });
    escribirHora(null);
  }
  // Whoever comes without a day begins on the first that has room; whoever comes from a slot, with an hour of that slot.
  const [vistas, anotar] = useState<{ agenda: unknown; n: number }>({ agenda: null, n: 0 });
  if (agenda && opciones && (vistas.agenda !== agenda || vistas.n !== horas.length)) {
    anotar({ agenda, n: horas.length });
    const suya = elegida ? undefined : horas.find(({ franja }) => franja.id === params.franja);
    const primera = suya ?? (dia === null ? horas[0] : undefined);
    if (modo === 'clase' && primera) ponerDia(inicioDia(primera.inicio));
    if (modo === 'clase' && suya) elegirHora(suya);
  }

  const escrita = enDia(dia, otraHora);
  const clase: (Tramo & { franja?: Franja }) | null =
    elegida ?? (escrita !== null && minutos ? { inicio: escrita, fin: escrita + minutos * MINUTO } : null);
  const [de, a] = [enDia(dia, horario.de), enDia(dia, horario.a)];
  const nombre = opciones?.alumnos.find(({ id }) => id === alumno)?.nombre ?? 'Alumno';

  function propuesta(): Propuesta | null {
    if (modo === 'hueco') return de !== null && a !== null && a > de ? { modo, inicio: de, fin: a } : null;
    return clase && clase.inicio >= ahora && alumno ? { ...clase, modo, alumno: { id: alumno, nombre } } : null;
  }

  const [porConfirmar, confirmar] = useState<Propuesta | null>(null);
  const [puesta, anunciar] = useState<Propuesta | null>(null);
  const [ocupado, ocupar] = useOcupado();
  const poner = () =>
    ocupar(async () => {
      if (!porConfirmar) return;
      const respuesta = await escribir(aid, porConfirmar);
      const error =
        respuesta !== null && (await yaEsta(yo, { ...porConfirmar, alumno: porConfirmar.alumno?.id }))
          ? null
          : respuesta;
      confirmar(null);
      recargar();
      if (error !== null)
        return avisar(`No se ha podido poner ${porConfirmar.modo === 'clase' ? 'la clase' : 'el hueco'}`, error);
      vibrar('exito');
      anunciar(porConfirmar);
      elegirHora(null);
      ponerAlumnoElegido(null);
      escribirHorario({ de: '', a: '' });
      void programarAvisosClase(yo);
    });

  return {
    ahora,
    modo,
    cambiarModo(otro: Modo) {
      querer(otro);
      elegirHora(null);
    },
    mes,
    irAMes(otro: number) {
      mostrarMes(otro);
      ponerHora(null);
    },
    dia,
    elegirDia(otro: number) {
      ponerDia(otro);
      elegirHora(null);
    },
    opciones,
    /** The slots of the month that is shown. */
    agenda,
    fallo,
    recargar,
    minutos,
    otrosMinutos: escritos,
    elegirMinutos(otros: number) {
      ponerMinutos({ elegidos: otros, escritos: null });
      ponerHora(null);
    },
    escribirMinutos(texto: string) {
      const leidos = Math.round(Number(texto));
      const valen = !!texto.trim() && leidos >= OTROS_MINUTOS.min && leidos <= OTROS_MINUTOS.max;
      ponerMinutos({ elegidos: valen ? leidos : elegidos, escritos: texto });
      if (valen && leidos !== minutos) ponerHora(null);
    },
    horas,
    elegida,
    elegirHora,
    otraHora,
    escribirHora(texto: string | null) {
      ponerHora(null);
      escribirHora(texto);
    },
    clase,
    alumno: alumno && nombre,
    elegirAlumno: ponerAlumnoElegido,
    horario,
    escribirHorario,
    propuesta: propuesta(),
    porConfirmar,
    confirmar,
    ocupado,
    poner,
    puesta,
    olvidarPuesta: () => anunciar(null),
  };
}

export type ClaseNueva = ReturnType<typeof useClaseNueva>;

const escribir = (aid: string, { inicio, fin, alumno, franja }: Propuesta): Promise<string | null> =>
  franja && alumno
    ? ponerAlumno(franja.id, franja.actualizado_en, alumno.id, inicio, fin)
    : guardarHueco(aid, { inicio, fin, alumno: alumno?.id });
