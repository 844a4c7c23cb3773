import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';
import { type Llamada } from './datos';

const app = await abrirApp();
const { PROPIO } = await import('@/core/memoria');
const { apuntar, comercial, google, releer } = await import('./datos');
afterAll(() => app.cerrar());

const LLAMADA = { resultado: 'no_contesta', persona: '', nota: 'Buzón', proxima: null, reunion: null } as const;
const llamada = (cambios: Partial<Llamada> = {}): Llamada => ({ id: crypto.randomUUID(), ...LLAMADA, ...cambios });
const HECHA = { hecha: true, pega: null };

async function sinLlamar() {
  const leido = (await comercial.cargar(PROPIO)) ?? expect.fail('The register could not be read.');
  return leido.lista.find(({ a }) => a.estado === 'sin_llamar')?.a.id ?? expect.fail();
}

test('a call that is sent again changes nothing of what others have done since', async () => {
  await app.entrar('ana.bosch');
  const id = await sinLlamar();
  const primera = llamada();
  expect([await apuntar(id, primera), await apuntar(id, llamada())]).toEqual([HECHA, HECHA]);
  expect((await releer(id))?.a.estado).toBe('no_contesta');

  await app.entrar('luis.ferrer');
  expect(await apuntar(id, llamada({ resultado: 'interesada' }))).toEqual(HECHA);
  const ajena = await apuntar(id, { ...primera, nota: 'Mía' });
  expect(ajena).toEqual({ hecha: false, pega: 'No tienes permiso para hacer esto.' });

  await app.entrar('ana.bosch');
  expect(await apuntar(id, { ...primera, nota: 'Buzón lleno' })).toEqual(HECHA);
  const ficha = await releer(id);
  const notas = ficha?.acciones.map(({ nota }) => nota).filter((nota) => nota?.startsWith('Buzón'));
  expect([ficha?.a.estado, notas]).toEqual(['interesada', ['Buzón', 'Buzón', 'Buzón lleno']]);
});

test('who has been told of a calendar learns that it is gone', async () => {
  await app.entrar('ana.bosch');
  const reunion = { empieza: Date.now() + 86_400_000, minutos: 45, modo: 'meet', invitados: [] } as const;
  const quedar = async () => apuntar(await sinLlamar(), llamada({ resultado: 'reunion', reunion }));
  google.poner(PROPIO, { email: 'ventas@example.com' }); // a colleague has unlinked it since
  expect(await quedar()).toEqual({
    hecha: true,
    pega: 'La reunión está apuntada, pero Google Calendar ya no está conectado.',
  });
  expect(google.leer(PROPIO)).toBeNull();
  expect(await quedar()).toEqual(HECHA); // the sheet tells it from now on
});
