import { afterEach, expect, test, vi } from 'vitest';

vi.stubGlobal('WebSocket', class {}); // the backend client wants one, and Node has none
const { sinFinesFalsos } = await import('./supabase');
afterEach(() => vi.unstubAllGlobals());

const RENOVAR = 'https://x/auth/v1/token?grant_type=refresh_token';

test.each([
  ['the session is gone', 400, '{"code":"refresh_token_not_found","message":"…"}', 400],
  ['the same from an older server', 400, '{"code":400,"error_code":"refresh_token_not_found"}', 400],
  ['too many requests', 429, '{"code":"over_request_rate_limit"}', 503],
  ['a page from somewhere on the way', 403, '<html>', 503],
  ['the app itself is refused', 401, '{"message":"Invalid API key"}', 503],
])('a refused renewal: %s', async (_, status, cuerpo, llega) => {
  vi.stubGlobal('fetch', async () => new Response(cuerpo, { status }));
  expect((await sinFinesFalsos(RENOVAR)).status).toBe(llega);
  expect((await sinFinesFalsos('https://x/auth/v1/token?grant_type=password')).status).toBe(status);
});
