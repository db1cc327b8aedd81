// "npm run overlay": the local back end, serving the release build inside the stage.
import { ensureBuild } from '../../scripts/builds.mjs';
import { buildStage, STAGE_PATH } from './build-stage';

await ensureBuild('app');
process.env['APP_DIR'] = await buildStage('dist/stage');
await import('../../backend/main');
const { HOST = 'localhost', PORT = 8100 } = process.env;
console.log(`The overlay's stage is at http://${HOST}:${PORT}${STAGE_PATH}`);
