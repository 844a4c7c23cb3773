// The slot of the agenda from which a class is started, on its way to the practice screen.

type FranjaDeSalida = Readonly<{
  alumnoId: string;
  franjaId: string;
  vehiculoId: string | null;
}>;

const VIGENCIA_FRANJA = 10 * 60_000;

let recordada: (FranjaDeSalida & { en: number }) | null = null;

export function recordarFranja(franja: FranjaDeSalida, en = Date.now()): void {
  recordada = { ...franja, en };
}

/** For a class that starts now. A start that was given up long ago has nothing to do with it. */
export function leerFranja(alumnoId: string, ahora = Date.now()): FranjaDeSalida | null {
  if (recordada?.alumnoId !== alumnoId) return null;
  const edad = ahora - recordada.en;
  return edad >= 0 && edad < VIGENCIA_FRANJA ? recordada : null;
}

/** To be called by every start that does not end on the practice screen. */
export function olvidarFranja(): void {
  recordada = null;
}
