import { useRouter } from 'expo-router';

/** Leaves a screen. One opened by a link or a notice has nothing below it. */
export function useVolver(): () => void {
  const router = useRouter();
  return () => (router.canGoBack() ? router.back() : router.replace('/'));
}
