import { expect, it } from 'vitest';
import { puestoDe } from './tokens';

// People know each other by these colours, on every phone and for good.
it.each([
  ['', 0],
  ['a', 1],
  ['abc', 0],
  ['demo-m1', 0],
  ['demo-m2', 1],
  ['tutorial', 2],
])('the avatar of "%s" takes pair %i', (id, par) => expect(puestoDe(id, 6)).toBe(par));
