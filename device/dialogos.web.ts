import { dibujo } from './dibujo';
import type { Boton, Dialogos } from './tipos';

const COLORES = { cancelar: '#5F707B', destructivo: '#B3453B' };

const letra = (cara: string, tam: number) => `font:${dibujo.medida(tam)}/1.4 ${dibujo.familia(cara)}`;

function crear<K extends keyof HTMLElementTagNameMap>(tipo: K, texto: string, estilo: string) {
  const elemento = document.createElement(tipo);
  elemento.textContent = texto;
  elemento.style.cssText = estilo;
  return elemento;
}

/** The browser's own modal dialog: it lies above every open sheet and needs no host in the app. */
function abrir(titulo: string, mensaje: string, botones: Boton[], responder: (indice: number | null) => void) {
  const dialogo = crear(
    'dialog',
    '',
    `border:0;padding:0;border-radius:26px;width:min(320px,86vw);color:#002230;box-shadow:0 0 0 100vmax #12232E6B`,
  );
  dialogo.setAttribute('role', 'alertdialog');
  dialogo.setAttribute('aria-label', titulo);
  const caja = crear('div', '', 'padding:24px 24px 12px');
  const fila = crear('div', '', 'display:flex;flex-wrap:wrap;justify-content:flex-end;gap:4px;margin:12px -12px 0');
  let respuesta: number | null = null;

  botones.forEach(({ texto, estilo }, i) => {
    const boton = crear(
      'button',
      texto,
      `border:0;background:none;padding:12px;cursor:pointer;${letra('Urbanist_600SemiBold', 16)};color:${estilo ? COLORES[estilo] : '#1D6F99'}`,
    );
    boton.type = 'button';
    boton.onclick = () => {
      respuesta = i;
      dialogo.close();
    };
    fila.append(boton);
  });
  caja.append(
    crear('h2', titulo, `margin:0;${letra('Urbanist_800ExtraBold', 19)}`),
    crear('p', mensaje, `margin:8px 0 0;white-space:pre-line;${letra('Urbanist_500Medium', 15)}`),
    fila,
  );
  dialogo.append(caja);

  dialogo.onclick = (toque) => {
    if (toque.target === dialogo) dialogo.close(); // the ground around the box
  };
  // React Native's sheets close on the key-up of Escape, which comes when this dialog is gone already.
  dialogo.oncancel = () => addEventListener('keyup', (tecla) => tecla.stopPropagation(), { capture: true, once: true });
  dialogo.onclose = () => {
    dialogo.remove();
    responder(respuesta);
  };
  document.body.append(dialogo);
  dialogo.showModal();
}

export const dialogos: Dialogos = {
  preguntar: (titulo, mensaje, botones) => new Promise((responder) => abrir(titulo, mensaje, botones, responder)),
};
