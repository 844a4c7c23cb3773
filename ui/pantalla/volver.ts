import { type Href, useRouter } from 'expo-router';

let inicio: Href = '/';

/** Where the signed-in person starts. Not everybody may open the root of all addresses. */
export function ponerInicio(de: Href): void {
  inicio = de;
}

/** Leaves a screen. One opened by a link or a notice, or loaded again in a browser, has nothing below it. */
export function useVolver(): () => void {
  const router = useRouter();
  return () => (router.canGoBack() ? router.back() : router.replace(inicio));
}
