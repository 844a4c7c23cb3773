import { useState } from 'react';
import { type Href, useRouter } from 'expo-router';
import { franjasPropias } from '@/agenda/datos/franjas';
import { type QuePoner } from '@/agenda/poner/HojaMenuPoner';
import { inicioSemana, sumarDias } from '@/core/fechas';
import { type PerfilUsuario } from '@/core/perfil';

type Parametros = { dia: string; franja?: string };

/** The tools that fill an agenda. The menu waits until all of them are here. */
const HERRAMIENTAS: Partial<Record<QuePoner, (params: Parametros) => Href>> = {};

/** The menu of what can be put into the agenda. `dia`: the one shown. */
export function usePoner(yo: PerfilUsuario | null, dia: number) {
  const router = useRouter();
  const [abierto, abrir] = useState(false);
  const [libres, contar] = useState<number | null>(null);
  function ir(que: QuePoner, franja?: string) {
    const ruta = HERRAMIENTAS[que]?.({ dia: String(dia), franja });
    if (ruta) router.push(ruta);
  }
  async function contarLibres() {
    const ahora = Date.now();
    const lunes = inicioSemana(ahora);
    const franjas = yo && (await franjasPropias(yo.id, lunes, sumarDias(lunes, 7)));
    contar(franjas && franjas.filter(({ alumno_id, fin }) => !alumno_id && fin > ahora).length);
  }
  return {
    abierto,
    /** Free slots that are left of this week, whatever day is shown. */
    libres,
    conMenu: Object.keys(HERRAMIENTAS).length === 4,
    enHueco: 'una' in HERRAMIENTAS,
    abrir() {
      abrir(true);
      void contarLibres();
    },
    cerrar: () => abrir(false),
    ir,
  };
}
