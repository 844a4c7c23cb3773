import { defineConfig } from 'vitest/config';

/** Ends what hangs, and nothing else: on a busy machine everything takes several times as long. */
const LIMITE = 10 * 60_000;
/** What a test waits for and has not come by then does not come. */
const ESPERA = 2 * 60_000;

const exclude = ['**/node_modules/**', 'android/**', 'dist*/**'];

export default defineConfig({
  resolve: {
    alias: { '@': import.meta.dirname },
    // As in the browser build: the simulated phone stands in for the real one.
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.js', '.json'],
  },
  test: {
    pool: 'threads', // they share the compiled database
    testTimeout: LIMITE,
    hookTimeout: LIMITE,
    expect: { poll: { timeout: ESPERA } },
    projects: [
      {
        extends: true,
        test: { name: 'reglas', include: ['**/*.test.{ts,tsx}'], exclude: [...exclude, 'e2e/**'] },
      },
      {
        extends: true,
        test: {
          name: 'navegador',
          include: ['e2e/**/*.test.ts'],
          exclude,
          // Each file has a browser and a backend of its own.
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
