// A class in the car goes on whatever arrives: the end of the session, another profile, a forced update.
let clases = 0;
let esperan: (() => void)[] = [];

/** From now on what would take the class's place waits. Gives back the function to call when the class is over. */
export function empezarClase(): () => void {
  clases++;
  let dada = false;
  return () => {
    if (dada) return;
    dada = true;
    clases--;
    setTimeout(seguir); // the student's signature belongs to it, and its screen is only just opening
  };
}

/** Does it at once or, during a class, when that one is over and before another begins. */
export function trasLaClase(hacer: () => void): void {
  if (!esperan.includes(hacer)) esperan.push(hacer);
  seguir();
}

/** Resolves when no class is being given, for who has a question that would take its place. */
export const sinClase = (): Promise<void> => new Promise((libre) => trasLaClase(libre));

function seguir(): void {
  if (clases) return;
  const listas = esperan;
  esperan = [];
  for (const hacer of listas) hacer();
}
