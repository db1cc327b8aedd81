/*
 * Runs the back end's and the scripts' specs with a minute for each test or hook, enough to start
 * a real process.
 */
import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    globals: true,
    include: ['backend/**/*.spec.ts', 'scripts/*.spec.mjs'],
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
