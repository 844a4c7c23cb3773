// How a fault of the road is told in detail once the class is over.
import { bloqueDeTipo, bloquesCallePara, faltaCompleta, faltaDe, faltasDe } from '@/catalogue/faltas';
import { type GrupoVehiculo } from '@/catalogue/permisos';
import { type BloqueFaltas, type TipoFalta } from '@/catalogue/tipos';
import { type Falta } from '@/core/registros';
import { ELEMENTO_DE_FALTA, FALTAS_DE_ELEMENTO } from '@/review/vial/elementos';
import { normalizar } from '@/ui/texto/nombres';

export type Detalle = Readonly<{
  titulo: string;
  /** The fault of the catalogue that it is. */
  t: TipoFalta | null;
  /** Where that one stands, or all that is known. */
  bloque: BloqueFaltas | null;
  completa: boolean;
  /** Somebody has said what it was, and not how grave. */
  sinGravedad: boolean;
  /** It is told in the teacher's own words. */
  escrita: boolean;
}>;

export function detalleDe(falta: Falta, grupo: GrupoVehiculo): Detalle {
  const t = faltaDe(falta.tipo, grupo);
  const soloBloque = bloqueDeTipo(falta.tipo);
  const suyo = bloquesCallePara(grupo).find(({ tipos }) => tipos.some(({ codigo }) => codigo === t?.codigo));
  const nota = falta.nota.trim();
  const escrita = !falta.tipo && !!nota;
  return {
    titulo: t?.llano ?? (soloBloque ? `${soloBloque.t}: ¿cuál?` : escrita ? nota : 'Sin detallar'),
    t,
    bloque: t ? (suyo?.bloque ?? null) : soloBloque,
    completa: faltaCompleta(falta),
    sinGravedad: !falta.gravedad && !soloBloque && (!!t || !!nota),
    escrita,
  };
}

/** A fault of the catalogue with its usual gravity. A sign that has nothing to do with it is let go. */
export function comoTipo({ elemento }: Falta, { codigo, tipica }: TipoFalta): Partial<Falta> {
  const tipo = ELEMENTO_DE_FALTA[codigo];
  const sigue = !!elemento && FALTAS_DE_ELEMENTO[elemento.tipo]?.includes(codigo);
  return {
    tipo: codigo,
    gravedad: tipica[0],
    elemento: sigue ? elemento : tipo ? { tipo, fuente: 'profesor' } : undefined,
  };
}

const MAXIMO = 8;

/** Those whose texts hold what was typed. */
export function buscarFalta(consulta: string, grupo: GrupoVehiculo): readonly TipoFalta[] {
  const buscado = normalizar(consulta);
  if (!buscado) return [];
  return faltasDe(grupo)
    .filter((t) => normalizar([t.llano, t.nombre, t.ayuda ?? '', t.epigrafe, t.grupo].join(' ')).includes(buscado))
    .slice(0, MAXIMO);
}
