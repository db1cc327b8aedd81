import { updateBuild } from './builds.mjs';

const { ok, output } = await updateBuild('app', { force: true });
console.log(output);
process.exitCode = ok ? 0 : 1;
