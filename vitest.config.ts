import { defineConfig } from 'vitest/config';

const exclude = ['**/node_modules/**', 'android/**', 'dist*/**'];

export default defineConfig({
  resolve: {
    alias: { '@': import.meta.dirname },
    // As in the browser build: the simulated phone stands in for the real one.
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.js', '.json'],
  },
  test: {
    hookTimeout: 60_000,
    projects: [
      {
        extends: true,
        test: { name: 'reglas', include: ['**/*.test.{ts,tsx}'], exclude: [...exclude, 'e2e/**'], testTimeout: 20_000 },
      },
      {
        extends: true,
        test: {
          name: 'navegador',
          include: ['e2e/**/*.test.ts'],
          exclude,
          testTimeout: 60_000,
          // Each file has a browser and a backend of its own.
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
