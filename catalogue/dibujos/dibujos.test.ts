import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import { BLOQUES_CALLE, BLOQUES_PISTA } from '@/catalogue/bloques';
import { CATALOGO_FALTAS } from '@/catalogue/calle';
import { HABITOS } from '@/catalogue/habitos';
import { CATALOGO_PISTA } from '@/catalogue/pista';
import { BLOQUES as DE_BLOQUES_CALLE, CALLE } from './calle';
import { BLOQUES as DE_BLOQUES_PISTA, PISTA } from './pista';

vi.mock('react-native-svg', () => ({ Circle: 'circle', G: 'g', Path: 'path', Rect: 'rect', Text: 'text' }));

test.each([
  ['faults of the road', CALLE, [...CATALOGO_FALTAS, ...HABITOS].map(({ codigo }) => codigo)],
  ['tiles of the road', DE_BLOQUES_CALLE, BLOQUES_CALLE.map(({ k }) => k)],
  ['faults of the track', PISTA, ['otra', ...CATALOGO_PISTA.map(({ codigo }) => codigo.replace('p-', ''))]],
  ['tiles of the track', DE_BLOQUES_PISTA, [...BLOQUES_PISTA.moto, ...BLOQUES_PISTA.camion].map(({ k }) => k)],
])('all %s have a drawing, and nothing else has', (_, dibujos, codigos) => {
  expect(Object.keys(dibujos).sort()).toEqual([...new Set(codigos)].sort());
  for (const [codigo, dibujo] of Object.entries(dibujos)) {
    const svg = renderToStaticMarkup(createElement('svg', null, dibujo()));
    expect(svg, codigo).not.toMatch(/NaN|undefined|null/);
  }
});
