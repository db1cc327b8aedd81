/*
 * Awaits `ensureBuild`, then registers tsx so that the TypeScript back end can be imported.
 */
import { register } from 'tsx/esm/api';
import { ensureBuild } from './builds.mjs';
import { endWithNpm } from './run.mjs';

endWithNpm();
await ensureBuild('app');
console.log('Starting the back end …');
register();
await import('../backend/main.ts');
