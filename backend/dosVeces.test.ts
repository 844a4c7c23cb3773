// The server does it, the answer gets lost, and the person taps again, often with a word changed. Each area has a table
// of its cases.
import { afterAll, expect, test } from 'vitest';
import { AGENDA } from './dosVeces/agenda';
import { APP_DEL_ALUMNO } from './dosVeces/alumno';
import { app } from './dosVeces/caso';
import { COMERCIAL } from './dosVeces/comercial';
import { CUENTAS } from './dosVeces/cuentas';
import { REGISTROS } from './dosVeces/registros';

const { miPerfil, olvidarPerfil } = await import('@/core/perfil');
afterAll(() => app.cerrar());

test.each([...REGISTROS, ...AGENDA, ...APP_DEL_ALUMNO, ...CUENTAS, ...COMERCIAL])(
  '$que',
  async ({ quien, abrir, pierde, mira, hay, queda }) => {
    await app.entrar(quien);
    olvidarPerfil();
    await miPerfil();
    const tocar = await abrir();
    // Nobody knows, and nobody is told that it failed.
    const dicho = await app.sinRespuesta(() => tocar('primera'), pierde);
    expect(dicho).toEqual(mira ? null : expect.any(String));
    expect(dicho ?? '').not.toMatch(/no se (ha|han|pudo|pudieron) /i);
    // The next tap is lost as well, but the app asks again by itself.
    expect(await app.aLaSegunda(() => tocar('segunda'))).toBeNull();
    expect(await app.sql(hay)).toEqual(queda);
  },
);
