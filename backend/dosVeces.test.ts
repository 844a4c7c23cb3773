// The server does it, the answer gets lost, and the person taps again with a word changed. Every change that a person
// starts has its case here, under its area.
import { afterAll, expect, test, vi } from 'vitest';
import { ID } from './semilla/ids';
import { abrirApp } from './pruebasApp';

const app = await abrirApp();
const { guardarExamen } = await import('@/records/examenes');
afterAll(() => app.cerrar());

// The app takes a breath of a second before it asks again by itself.
const { setTimeout: esperar } = globalThis;
vi.stubGlobal('setTimeout', (hacer: () => void, ms = 0) => esperar(hacer, ms === 1000 ? 0 : ms));

type Caso = {
  que: string;
  quien: string;
  /**
   * A form that opens, with the ids that it keeps until it is done with. Answers what a tap does, which answers what the
   * person is told; null: that it is done.
   */
  abrir: () => Promise<Tocar> | Tocar;
  /** What is there, without what was there before. */
  hay: string;
  queda: unknown[];
};
type Tocar = (vez: 'primera' | 'segunda') => Promise<string | null>;

const { puente } = ID.escuelas;

const REGISTROS: Caso[] = [
  {
    que: 'an exam call, whose date is corrected',
    quien: 'carmen.vidal',
    abrir() {
      const examen = {
        id: crypto.randomUUID(),
        hora: null,
        hora_fin: null,
        resultado: 'pendiente',
        expediente: 1,
        profesor_id: null,
        observaciones: null,
        prueba: 'circulacion',
      } as const;
      return (vez) => {
        const fecha = vez === 'primera' ? '2031-03-04' : '2031-03-05';
        return guardarExamen(puente, ID.alumnos.diego, { ...examen, fecha }, true);
      };
    },
    hay: `select fecha from examenes where fecha > '2031-01-01'`,
    queda: [{ fecha: '2031-03-05' }],
  },
];

const AGENDA: Caso[] = [];

const APP_DEL_ALUMNO: Caso[] = [];

const CUENTAS: Caso[] = [];

const COMERCIAL: Caso[] = [];

test.each([...REGISTROS, ...AGENDA, ...APP_DEL_ALUMNO, ...CUENTAS, ...COMERCIAL])(
  '$que',
  async ({ quien, abrir, hay, queda }) => {
    await app.entrar(quien);
    const tocar = await abrir();
    // Nobody knows, and nobody is told that it failed.
    const dicho = await app.sinRespuesta(() => tocar('primera'));
    expect(dicho).toEqual(expect.any(String));
    expect(dicho).not.toMatch(/no se (ha|han|pudo|pudieron) /i);
    // The next tap is lost as well, but the app asks again by itself.
    expect(await app.aLaSegunda(() => tocar('segunda'))).toBeNull();
    expect(await app.sql(hay)).toEqual(queda);
  },
);
