import { CryptoDigestAlgorithm, digestStringAsync, getRandomValues, randomUUID } from 'expo-crypto';
import type { Cripto } from './tipos';

const ALGORITMOS = { 'SHA-1': CryptoDigestAlgorithm.SHA1, 'SHA-256': CryptoDigestAlgorithm.SHA256 };

export const cripto: Cripto = {
  uuid: randomUUID,
  // Not the package's `getRandomBytes`: in development builds that one silently uses Math.random.
  bytes: (cuantos) => getRandomValues(new Uint8Array(cuantos)),
  resumen: (algoritmo, texto) => digestStringAsync(ALGORITMOS[algoritmo], texto),
};
