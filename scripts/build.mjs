/*
 * Makes the release anew even if its stamp is current, then loads the back end's TypeScript
 * through tsx to print the page's policy header.
 */
import { register } from 'tsx/esm/api';
import { updateBuild } from './builds.mjs';

const { ok, output } = await updateBuild('app', { force: true });
console.log(output);
if (ok) {
  register();
  const { pagePolicy } = await import('../backend/http/page-policy.ts');
  console.log('Whoever serves this build should send index.html with this header:');
  console.log(`Content-Security-Policy: ${pagePolicy('dist/app', [])}`);
}
process.exitCode = ok ? 0 : 1;
