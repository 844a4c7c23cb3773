import { afterAll, beforeAll, expect, it } from 'vitest';
import { Base } from './base';
import { imprimirTipos } from './tipos';

let base: Base;
beforeAll(async () => {
  base = await Base.abrir();
});
afterAll(() => base.cerrar());

it('has told the compiler of its latest changes', async () => {
  const tipos = await imprimirTipos(base);
  await expect(tipos, 'The database has changed: npm run tipos').toMatchFileSnapshot('../core/esquema.ts');
});
