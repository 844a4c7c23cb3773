import { type ViewStyle } from 'react-native';
import { type Dibujo } from './tipos';

/** By window, the topmost last: what gets the focus back after it, the first that still can. */
const anteriores = new Map<unknown, readonly (Element | null)[]>();

/**
 * The page's style variable "--letra" is the phone's text size: 1.3 shows all texts at 130 %. Style sheets take the
 * formula where the type asks for a number.
 */
export const dibujo: Dibujo = {
  familia: (cara) => `${cara}, system-ui, sans-serif`,
  medida(puntos, ancho, tope = Infinity) {
    const escala = tope < Infinity ? `min(var(--letra, 1), ${tope})` : 'var(--letra, 1)';
    const medida = `calc(${puntos}px * ${escala})`;
    return (ancho ? `min(${medida}, ${100 / ancho}cqi)` : medida) as unknown as number;
  },
  recipiente: { containerType: 'inline-size' } as ViewStyle,
  junto: (escala) => `calc(${escala} / var(--letra, 1))` as unknown as number,
  animacionNativa: false,
  menu: (abrir) =>
    abrir
      ? {
          onContextMenu(ev: Event) {
            if (ev.defaultPrevented) return; // a finger's long press, which opens it by itself
            ev.preventDefault();
            abrir();
          },
        }
      : {},
  /**
   * React Native's modal gives the focus back to whatever had it while the modal opened. One that fades out would take
   * it from the window that opened meanwhile; one that had the focus itself has nothing to give back.
   */
  tomarFoco(ventana) {
    // What has the focus may be in a window that is fading out by now, or under the lock, from where it comes back.
    const activo = document.activeElement;
    const perdido = activo === document.body || !!activo?.closest('[inert]');
    const antes = [activo, ...((perdido && [...anteriores.values()].at(-1)) || [])];
    anteriores.set(ventana, antes);
    const nadie = () => document.activeElement === document.body;
    // A step of the window that is done takes the focus with it.
    const vigia = new MutationObserver(() => {
      if (nadie() && [...anteriores.keys()].at(-1) === ventana) enfocar();
    });
    const enfocar = () => ventana instanceof HTMLElement && ventana.focus({ preventScroll: true });
    if (ventana instanceof HTMLElement) {
      ventana.tabIndex = -1;
      ventana.style.outline = 'none';
      enfocar();
      vigia.observe(ventana, { childList: true, subtree: true });
    }
    return () => {
      vigia.disconnect();
      setTimeout(() => {
        anteriores.delete(ventana); // not before: a second question comes up in the moment in which the first one goes
        // A window that opened under the lock could not take the focus then.
        for (const uno of [...antes, [...anteriores.keys()].at(-1)])
          if (nadie() && uno instanceof HTMLElement) uno.focus();
      });
    };
  },
};
