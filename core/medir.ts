import { crearCola } from '@/core/sync/cola';
import { type Descarga } from '@/core/sync/fusion';
import { type Almacen } from '@/device/tipos';
import { type AlumnoLocal, type SesionLocal } from './registros';
import { crearRepo } from './repo';
import { uuid } from './uuid';

const ALUMNOS = 1250;
const CLASES = 5000;
const BAJADAS = 1000;

/** Milliseconds that the repository takes with a school of the largest kind. `limite`: what a person does not notice. */
export function medirRepo(): { que: string; ms: number; limite: number }[] {
  const disco = new Map<string, string>();
  const kv: Almacen = {
    leer: (clave) => disco.get(clave) ?? null,
    escribir: (clave, texto) => !!disco.set(clave, texto),
    borrar: (clave) => void disco.delete(clave),
    claves: () => [...disco.keys()],
  };
  const repo = crearRepo(kv, crearCola(kv));
  const alumnos = Array.from({ length: ALUMNOS }, (_, i) => alumno(i));
  const sesiones = Array.from({ length: CLASES }, (_, i) => claseFirmada(i, alumnos[i % ALUMNOS]?.id ?? ''));
  const bajar = (cambiadas: readonly SesionLocal[]) =>
    repo.fusionar(descarga(alumnos, sesiones, cambiadas), () => false, '');
  bajar(sesiones);

  const medir = (hacer: (vuelta: number) => void) => {
    const tiempos = Array.from({ length: 7 }, (_, vuelta) => {
      const inicio = performance.now();
      hacer(vuelta);
      return performance.now() - inicio;
    });
    return tiempos.sort((a, b) => a - b)[3] ?? 0; // the middle one
  };
  const leer = () => [repo.listarAlumnos(), repo.todasLasSesiones(), repo.listarSesionesDe(alumnos[0]?.id ?? '')];
  leer();

  return [
    { que: 'Leer las listas de una pantalla', ms: medir(leer), limite: 2 },
    {
      que: 'Guardar una clase',
      ms: medir((vuelta) => {
        const sesion = repo.todasLasSesiones()[vuelta];
        if (sesion) repo.guardarSesion({ ...sesion, nombre: `Vuelta ${vuelta}` });
      }),
      limite: 30,
    },
    {
      que: `Recibir ${BAJADAS} clases cambiadas`,
      ms: medir((vuelta) => bajar(sesiones.slice(0, BAJADAS).map((s) => ({ ...s, metros: vuelta })))),
      limite: 150,
    },
  ];
}

const alumno = (i: number): AlumnoLocal => ({
  id: uuid(),
  nombre: `Álvaro ${(i * 7919) % ALUMNOS}`,
  apellidos: 'Gómez Peña',
  dni: '12345678Z',
  creadoEn: i,
  enServidor: true,
});

/** Most of a class is the drawing of its two signatures. */
function claseFirmada(i: number, alumnoId: string): SesionLocal {
  const trazo = `M120 200L${Array.from({ length: 150 }, (_, p) => `${100 + p * 5} ${(p * 37 + i) % 300}`).join('L')}`;
  const falta = { t: i, lat: 41.65, lng: -0.88, tipo: 'ceda', gravedad: 'L', nota: '', origen: 'directo' } as const;
  return {
    id: uuid(),
    alumnoId,
    tipo: 'practica',
    inicio: i * 3_600_000,
    fin: i * 3_600_000 + 2_700_000,
    metros: 8700,
    puntos: [],
    eventos: [1, 2, 3].map(() => ({ ...falta, id: uuid() })),
    ficha: { kmInicial: i, kmFinal: i + 9, firmaAlumno: { trazo, en: i }, firmaProfesor: { trazo, en: i } },
    actualizadoEn: i,
    enServidor: true,
  };
}

function descarga(
  alumnos: readonly AlumnoLocal[],
  todas: readonly SesionLocal[],
  cambiadas: readonly SesionLocal[],
): Descarga {
  return {
    alumnos,
    sesiones: cambiadas,
    notas: new Map(),
    idsAlumnos: new Set(alumnos.map(({ id }) => id)),
    idsSesiones: new Set(todas.map(({ id }) => id)),
    abiertas: new Set(),
  };
}
