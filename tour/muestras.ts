// The screens of samples that the tour opens. Each is known by its address, so however the tour ends, and whatever the
// person has opened or closed meanwhile, none of them has to stay.
import { type useNavigationContainerRef } from 'expo-router';
import { esIdDemo } from '@/core/demo';

export type Navegacion = ReturnType<typeof useNavigationContainerRef>;

type Ruta = Readonly<{ key?: string; name: string; params?: object; state?: Estado }>;
export type Estado = Readonly<{
  key?: string;
  type?: string;
  index?: number;
  routeNames?: readonly string[];
  routes: readonly Ruta[];
}>;

/** The screens of the app as they lie in one another. */
export function pantallas(navegacion: Navegacion): Estado {
  const raiz: Estado = navegacion.isReady() ? navegacion.getRootState() : { routes: [] };
  return raiz.routes[0]?.state ?? raiz; // the router lays a slot of its own around the app's root
}

const esDeMuestra = ({ name, params = {}, state }: Ruta): boolean =>
  !state && (name === 'tutorial/practica' || Object.values(params).some(esIdDemo));

const contar = ({ routes }: Estado): number =>
  routes.reduce((n, ruta) => n + (ruta.state ? contar(ruta.state) : Number(esDeMuestra(ruta))), 0);

export const muestrasAbiertas = (navegacion: Navegacion): number => contar(pantallas(navegacion));

/** Closes them all, but for the first `quedan`. */
export function cerrarMuestras(navegacion: Navegacion, quedan = 0): void {
  let n = 0;
  const podadas: Estado[] = [];
  function podar(estado: Estado): void {
    const routes = estado.routes.filter((ruta) => {
      if (ruta.state) podar(ruta.state);
      return !esDeMuestra(ruta) || ++n <= quedan;
    });
    if (routes.length < estado.routes.length) podadas.push({ ...estado, routes });
  }
  podar(pantallas(navegacion));
  // From the outside in: a stack holds what lay in it a moment ago.
  for (const { key, ...estado } of podadas.reverse()) {
    const { routes, routeNames = [] } = estado;
    // Opened by its address, after a reload, such a screen may have nothing below it.
    const inicio = routeNames.find((nombre) => nombre === 'index') ?? routeNames[0] ?? '';
    const payload = { ...estado, key, routes: routes.length ? routes : [{ name: inicio }], index: routes.length - 1 };
    navegacion.dispatch({ type: 'RESET', target: key, payload: { ...payload, index: Math.max(0, payload.index) } });
  }
}
