import { defineConfig } from 'vitest/config';

/** What `ng test` takes over for the unit tests of `src/`; the back end has its own file. */
export default defineConfig({
  test: {
    // Each file gets a fresh VM context in a worker that has loaded jsdom and compiled Angular
    // already. A process per file would spend most of its time on starting.
    pool: 'vmForks',
    // Node never frees the modules of a context, so a worker is replaced at this size.
    vmMemoryLimit: '700MB',
    // The limits are there to end a test that hangs, not to judge a busy machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
