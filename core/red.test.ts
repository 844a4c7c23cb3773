import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';

const app = await abrirApp();
const { LIMITE_PETICION, LIMITE_RESPUESTA } = await import('./peticiones');
const { bienEntendido, conLimite, insistente } = await import('./red');
const { sesionGuardada } = await import('./sesionGuardada');
const { supabase } = await import('./supabase');
afterAll(() => app.cerrar());
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const TOKEN = 'https://x/auth/v1/token?grant_type=';

test.each([
  ['the session is gone', 400, '{"code":"refresh_token_not_found","message":"…"}', 400],
  ['the same from an older server', 400, '{"code":400,"error_code":"refresh_token_not_found"}', 400],
  ['the account is closed', 403, '{"code":403,"error_code":"user_banned"}', 403],
  ['another renewal is under way', 409, '{"code":"conflict"}', 503],
  ['too many requests', 429, '{"code":"over_request_rate_limit"}', 503],
  ['a fault of the server', 500, '{"code":"unexpected_failure"}', 503],
  ['a page from somewhere on the way', 403, '<html>', 503],
  ['the app itself is refused', 401, '{"message":"Invalid API key"}', 503],
])('a refused renewal: %s', async (_, status, cuerpo, llega) => {
  const pedir = bienEntendido(async () => new Response(cuerpo, { status }));
  expect((await pedir(`${TOKEN}refresh_token`)).status).toBe(llega);
  expect((await pedir(`${TOKEN}password`)).status).toBe(status);
});

test('a sign-in on a phone whose clock is two hours fast lasts as long as any other', async () => {
  const { fetch } = globalThis;
  const pedidos: string[] = [];
  vi.stubGlobal('fetch', async (entrada: string, opciones: RequestInit) => {
    pedidos.push(entrada);
    const texto = await (await fetch(entrada, opciones)).text();
    return new Response(texto.replace(/"expires_at":(\d+)/, (_, t) => `"expires_at":${t - 7200}`));
  });
  await supabase.auth.signInWithPassword({ email: 'laura.gil@example.com', password: 'practicas-2026' });
  for (let i = 0; i < 3; i++) await supabase.rpc('mi_perfil');
  expect(pedidos.filter((url) => url.includes('/token'))).toHaveLength(1);
});

test('a token that the server no longer takes is renewed once, and what it refused is sent again', async () => {
  await app.entrar('laura.gil');
  const clave = 'seguro:velmora-sesion:sb-velmora-auth-token';
  const caducar = () =>
    localStorage.setItem(
      clave,
      (localStorage.getItem(clave) ?? '').replace(/("access_token":"[^"]+)"/, '$1x"'), // no longer what was signed
    );
  const espia = vi.spyOn(globalThis, 'fetch');
  const renovaciones = () => espia.mock.calls.filter(([url]) => String(url).includes('refresh_token')).length;
  const preguntar = () =>
    Promise.all([
      supabase.rpc('mi_perfil').single<{ nickname: string }>(),
      supabase.from('alumnos').select('id').limit(1),
      supabase.functions.invoke('admin', { body: { accion: 'no hay tal' } }),
    ]);

  caducar();
  const [perfil, alumnos, funcion] = await preguntar();
  expect([perfil.data?.nickname, alumnos.data?.length, funcion.error?.context.status]).toEqual(['laura.gil', 1, 400]);
  expect(renovaciones()).toBe(1);

  // Somebody who has signed out does not come back by it, and who signed in since is left alone.
  const vieja = (await sesionGuardada())?.access_token;
  await app.entrar('marcos.pena');
  const { status } = await supabase.rpc('mi_perfil').setHeader('Authorization', `Bearer ${vieja}xx`);
  expect([status, renovaciones()]).toEqual([401, 1]);
  espia.mockRestore();
});

test('an answer has to begin soon, and may then take its time', async () => {
  vi.useFakeTimers();
  const senales: AbortSignal[] = [];
  const callado = (_: unknown, { signal }: RequestInit) =>
    new Promise((_listo, fallar) => {
      senales.push(signal as AbortSignal);
      signal?.addEventListener('abort', () => fallar(new Error('cut off')));
    });
  vi.stubGlobal('fetch', callado);
  const espera = expect(conLimite(LIMITE_RESPUESTA)('https://x')).rejects.toThrow('cut off');
  await vi.advanceTimersByTimeAsync(LIMITE_RESPUESTA);
  await espera;

  vi.stubGlobal('fetch', async (_: unknown, { signal }: RequestInit) => {
    senales.push(signal as AbortSignal);
    return new Response('the first word');
  });
  await conLimite(LIMITE_RESPUESTA)('https://x');
  await vi.advanceTimersByTimeAsync(LIMITE_PETICION - 1);
  expect(senales.at(-1)?.aborted).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(senales.at(-1)?.aborted).toBe(true);
});

test('a connection that breaks is tried once more, within the time for one answer', async () => {
  vi.useFakeTimers();
  const pedidos: string[] = [];
  vi.stubGlobal('fetch', async (entrada: string, { signal }: RequestInit) => {
    pedidos.push(entrada);
    if (entrada === 'lost once' && pedidos.length === 2) return new Response('here it is');
    if (pedidos.length === 1 || entrada !== 'then silent') throw new Error('broken');
    return new Promise((_listo, fallar) => signal?.addEventListener('abort', () => fallar(new Error('cut off'))));
  });
  const pedir = conLimite(LIMITE_RESPUESTA, insistente());
  const preguntar = async (entrada: string) => {
    pedidos.length = 0;
    const inicio = Date.now();
    const respuesta = pedir(entrada)
      .then((r) => r.text(), String)
      .then((dicho) => [dicho, pedidos.length, Date.now() - inicio]);
    await vi.runAllTimersAsync();
    return respuesta;
  };
  expect(await preguntar('lost once')).toEqual(['here it is', 2, 1000]);
  expect(await preguntar('lost again')).toEqual(['Error: broken', 2, 1000]);
  expect(await preguntar('then silent')).toEqual(['Error: cut off', 2, LIMITE_RESPUESTA]);
  expect(await preguntar('https://x/auth/v1/token')).toEqual(['Error: broken', 1, 0]);
});
