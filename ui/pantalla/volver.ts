import { type Href, useNavigation, useRouter } from 'expo-router';

let inicio: Href = '/';

/** Where the signed-in person starts. Not everybody may open the root of all addresses. */
export function ponerInicio(de: Href): void {
  inicio = de;
}

/**
 * Leaves a screen. One opened by a link or a notice, or loaded again in a browser, has nothing below it. Whoever has left
 * already, while something was still being saved, stays where they are.
 */
export function useVolver(): () => void {
  const router = useRouter();
  const navegacion = useNavigation();
  return () => {
    if (!navegacion.isFocused()) return;
    if (router.canGoBack()) router.back();
    else router.replace(inicio);
  };
}
