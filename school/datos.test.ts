import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';
import { ID } from '@/backend/semilla/ids';

const app = await abrirApp();
const { flotas, guardarCoche } = await import('./datos');
afterAll(() => app.cerrar());

const { puente, delicias } = ID.escuelas;

test('a vehicle just saved is known at once; what the server refuses is told', async () => {
  await app.entrar('andres.luna');
  const [clio, polo] = (await flotas.cargar(delicias)) ?? [];
  if (!clio || !polo) throw new Error('The sample school has lost its cars');
  const { matricula, cambio, itv_hasta, seguro_hasta } = clio;
  const nuevo = { matricula, cambio, itv_hasta, seguro_hasta, modelo: ' Clio E-Tech ' };

  expect(await guardarCoche(delicias, nuevo, clio.id)).toBeNull();
  const flota = flotas.leer(delicias) ?? []; // the server has not told it anew yet
  expect(flota).toEqual([{ ...clio, modelo: 'Clio E-Tech' }, polo]);

  expect(await guardarCoche(delicias, { ...nuevo, matricula: polo.matricula.toLowerCase() }, clio.id)).toMatch(
    /^Ya hay/,
  );
  expect(await guardarCoche(puente, nuevo, clio.id)).toMatch(/ya no está/);
});
