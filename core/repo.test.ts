import { expect, test } from 'vitest';
import { crearCola } from '@/core/sync/cola';
import { type Almacen } from '@/device/tipos';
import { type SesionLocal } from './registros';
import { crearRepo } from './repo';

/** The app, started on what is stored. */
function arrancar(disco: Map<string, string>) {
  const kv: Almacen = {
    leer: (clave) => disco.get(clave) ?? null,
    escribir: (clave, texto) => !!disco.set(clave, texto),
    borrar: (clave) => void disco.delete(clave),
    claves: () => [...disco.keys()],
  };
  const cola = crearCola(kv);
  return { repo: crearRepo(kv, cola), cola };
}

const punto = (s: number) => ({ lat: 41.65 + s / 1e4, lng: -0.88, t: s * 1000, acc: 4 });
const clase: SesionLocal = {
  id: 's',
  alumnoId: 'a',
  tipo: 'practica',
  inicio: 0,
  fin: null,
  metros: 0,
  puntos: [punto(0), punto(1), punto(2)],
  eventos: [],
};

test('students are listed as Spaniards do, and read again after a restart', () => {
  const disco = new Map<string, string>();
  const { repo, cola } = arrancar(disco);
  const crear = (nombre: string, notas?: string) => repo.crearAlumno({ nombre, apellidos: 'Gil', notas }).id;
  const [, nora] = [crear('Óscar'), crear('Nora', 'Dos líneas,\n{"y":"comillas"} 🚗'), crear('Ñuño'), crear('álvaro')];
  const nombres = () => repo.listarAlumnos().map((a) => a.nombre);
  expect(nombres()).toEqual(['álvaro', 'Nora', 'Ñuño', 'Óscar']);

  const antes = repo.lectura();
  repo.actualizarAlumno(nora, { apellidos: 'Gil', dni: undefined });
  expect(repo.lectura()).toBe(antes);
  repo.actualizarAlumno(nora, { apellidos: 'Gil', estado: 'baja' });
  expect(repo.lectura().listarAlumnos).not.toBe(antes.listarAlumnos);
  expect(nombres()).toEqual(['álvaro', 'Ñuño', 'Óscar']);

  const otra = arrancar(disco);
  expect(otra.repo.listarAlumnos()).toEqual(repo.listarAlumnos());
  expect(otra.repo.obtenerAlumno(nora)).toEqual(repo.obtenerAlumno(nora));
  expect(otra.cola.leer()).toEqual(cola.leer());
  expect(cola.leer().at(-1)).toMatchObject({ id: nora, alta: true, campos: ['estado'] });
  // Whoever else wrote the list, in whatever layout: it is JSON.
  disco.set('ae_alumnos_v1', JSON.stringify(repo.listarAlumnos()));
  expect(arrancar(disco).repo.listarAlumnos()).toEqual(repo.listarAlumnos());
});

test('a class gets its simple track and its GPS cover when it ends, unless it has them', () => {
  const { repo, cola } = arrancar(new Map());
  repo.guardarBorradorSesion(clase);
  expect(cola.leer()).toEqual([]);
  repo.guardarSesion(clase);
  expect(repo.obtenerSesion('s')).toEqual(clase);

  repo.guardarSesion({ ...clase, fin: 2000 });
  const gps = { cobertura: 100, huecos: 0, sinGps: 0 };
  expect(repo.obtenerSesion('s')).toEqual({ ...clase, fin: 2000, puntosSimple: [punto(0), punto(2)], gps });
  const suyos = { puntosSimple: [punto(1)], gps: { ...gps, cobertura: 7 } };
  repo.guardarSesion({ ...clase, fin: 2000, ...suyos });
  expect(repo.obtenerSesion('s')).toMatchObject(suyos);
  expect(cola.leer()).toHaveLength(1);
});
