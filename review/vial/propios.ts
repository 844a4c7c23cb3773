// Signs that no public source knows: a teacher told of a fault at one, and later classes pass it too.
import { type SesionLocal } from '@/core/registros';
import { repo } from '@/core/repo';
import { sinLugar } from '@/records/faltas';
import { type Caja, dentro, distanciaM, type ElementoVial } from './elementos';

/** Two faults this near each other were made at one sign. */
const MISMO_SITIO_M = 20;

/** The signs in a box that teachers placed, each where its fault stands now. The newest class comes first and wins. */
export function elementosPropios(
  caja: Caja,
  sesiones: readonly Pick<SesionLocal, 'eventos'>[] = repo.todasLasSesiones(),
): ElementoVial[] {
  const propios: ElementoVial[] = [];
  for (const { eventos } of sesiones) {
    for (const falta of eventos) {
      const { elemento, lat, lng } = falta;
      if (elemento?.fuente !== 'profesor' || sinLugar(falta) || !dentro(caja, falta)) continue;
      const { tipo, id = `profesor:${falta.id}` } = elemento;
      const yaEsta = propios.some(
        (otro) => otro.id === id || (otro.tipo === tipo && distanciaM(otro, falta) < MISMO_SITIO_M),
      );
      if (!yaEsta) propios.push({ id, tipo, lat, lng, fuente: 'profesor' });
    }
  }
  return propios;
}
