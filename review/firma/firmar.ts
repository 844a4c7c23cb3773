// The signatures of a class, and the seal over both.
import { type FichaClase, type FirmaClase, type SesionLocal } from '@/core/registros';
import { firmada, huellaFicha, posicionRapida } from '@/records/ficha';
import { type Revision } from '@/review/clase';

/**
 * Signs the class as it is by the time that the phone knows where it is, and seals it when that was the second
 * signature. Answers the row, or null when the class is gone.
 */
export async function firmar(
  { leer, cambiar }: Revision,
  trazo: string,
  clasesConsumidas: number,
  conFirma: (clase: SesionLocal, firma: FirmaClase) => FichaClase,
): Promise<FichaClase | null> {
  const lugar = await posicionRapida();
  const clase = leer();
  if (!clase) return null;
  const abierta = conFirma(clase, { trazo, en: Date.now(), ...lugar });
  const ficha = firmada(abierta) ? { ...abierta, huella: await huellaFicha(clase, abierta) } : abierta;
  return cambiar(() => ({ ficha, clasesConsumidas })) ? ficha : null;
}
