import { register } from 'tsx/esm/api';
import { ensureRelease } from './release.mjs';

await ensureRelease();
console.log('Starting the back end …');
register();
await import('../backend/main.ts');
