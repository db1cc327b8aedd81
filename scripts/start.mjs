import { register } from 'tsx/esm/api';
import { ensureBuild } from './builds.mjs';

await ensureBuild('app');
console.log('Starting the back end …');
register();
await import('../backend/main.ts');
