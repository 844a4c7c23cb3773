import { type ViewStyle } from 'react-native';
import { type Dibujo } from './tipos';

/** By window: what had the focus before it. */
const anteriores = new Map<unknown, Element | null | undefined>();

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
    // A window that has led to this one is fading out by now, and nothing has the focus.
    const activo = document.activeElement;
    const perdido = activo === document.body || !!activo?.closest('[inert]');
    const antes = perdido ? [...anteriores.values()].at(-1) : activo;
    anteriores.set(ventana, antes);
    if (ventana instanceof HTMLElement) {
      ventana.tabIndex = -1;
      ventana.style.outline = 'none';
      ventana.focus({ preventScroll: true });
    }
    return () =>
      setTimeout(() => {
        anteriores.delete(ventana); // not before: a second question comes up in the moment in which the first one goes
        if (document.activeElement === document.body && antes instanceof HTMLElement) antes.focus();
      });
  },
};
