// Draws the pictures of the app from the brand's logo mark.
// node --import tsx assets/dibujar.mjs [path of Chromium]
import { writeFile } from 'node:fs/promises';
import { chromium } from 'playwright-core';
import { ISOTIPO } from '../ui/marca.ts';

const MARCA = { ancho: 450, alto: 498 };

/** `parte`: how much of the picture's height the mark takes. */
const DIBUJOS = [
  { archivo: 'icono.png', lado: 1024, parte: 0.62, color: '#FFFFFF', fondo: true },
  // Android cuts this one into the shape that each phone likes, and only its middle is safe.
  { archivo: 'icono-frente.png', lado: 1024, parte: 0.48, color: '#FFFFFF' },
  { archivo: 'portada.png', lado: 640, parte: 0.94, color: '#075777' },
  { archivo: 'aviso.png', lado: 96, parte: 0.92, color: '#FFFFFF' },
];

function svg({ lado, parte, color, fondo }) {
  const escala = (lado * parte) / MARCA.alto;
  const lugar = `translate(${(lado - MARCA.ancho * escala) / 2} ${(lado - MARCA.alto * escala) / 2}) scale(${escala})`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${lado}" height="${lado}" style="display:block">
    <linearGradient id="azul" x2="0" y2="1"><stop stop-color="#0B6A90"/><stop offset="1" stop-color="#054660"/></linearGradient>
    ${fondo ? '<rect width="100%" height="100%" fill="url(#azul)"/>' : ''}
    <path transform="${lugar}" fill="${color}" fill-rule="evenodd" d="${ISOTIPO.d}"/></svg>`;
}

const navegador = await chromium.launch({ executablePath: process.argv[2] });
const pagina = await navegador.newPage();
for (const dibujo of DIBUJOS) {
  await pagina.setViewportSize({ width: dibujo.lado, height: dibujo.lado });
  await pagina.setContent(`<body style="margin:0">${svg(dibujo)}`);
  await writeFile(new URL(dibujo.archivo, import.meta.url), await pagina.screenshot({ omitBackground: true }));
}
await navegador.close();
