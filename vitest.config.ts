import { defineConfig } from 'vitest/config';

const resolve = {
  alias: { '@': import.meta.dirname },
  // As in the browser build: the simulated phone stands in for the real one.
  extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.js', '.json'],
};
const exclude = ['**/node_modules/**', 'android/**', 'dist*/**'];

export default defineConfig({
  test: {
    projects: [
      {
        resolve,
        test: {
          name: 'reglas',
          include: ['**/*.test.{ts,tsx}'],
          exclude: [...exclude, 'e2e/**'],
          testTimeout: 20_000,
          hookTimeout: 60_000,
        },
      },
      {
        resolve,
        test: {
          name: 'navegador',
          sequence: { groupOrder: 1 },
          include: ['e2e/**/*.test.ts'],
          exclude,
          testTimeout: 60_000,
          hookTimeout: 60_000,
          // Each file has a browser and a backend of its own.
          maxWorkers: 4,
        },
      },
    ],
  },
});
