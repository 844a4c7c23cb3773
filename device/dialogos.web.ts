import type { Boton, Dialogos } from './tipos';

const LETRA = '15px/1.45 system-ui, sans-serif';
const COLORES = { cancelar: '#4A5A66', destructivo: '#C62F25' };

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
    `border:0;padding:0;border-radius:20px;width:min(320px,86vw);font:${LETRA};color:#16242E;box-shadow:0 12px 40px #0004`,
  );
  dialogo.setAttribute('role', 'alertdialog');
  dialogo.setAttribute('aria-label', titulo);
  const caja = crear('div', '', 'padding:22px 22px 14px');
  const fila = crear('div', '', 'display:flex;justify-content:flex-end;gap:4px;margin-top:16px');
  let respuesta: number | null = null;

  botones.forEach(({ texto, estilo }, i) => {
    const boton = crear(
      'button',
      texto,
      `border:0;background:none;padding:10px 12px;cursor:pointer;font:600 ${LETRA};color:${estilo ? COLORES[estilo] : '#075777'}`,
    );
    boton.type = 'button';
    boton.onclick = () => {
      respuesta = i;
      dialogo.close();
    };
    fila.append(boton);
  });
  caja.append(
    crear('h2', titulo, 'margin:0;font-size:18px'),
    crear('p', mensaje, 'margin:8px 0 0;white-space:pre-line'),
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
