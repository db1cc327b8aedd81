/*
 * Runs the back end and the page's server side by side until one of them exits or a signal comes,
 * which ends the other too. Both take their ports from the one `PORT`, so 9000 puts the back end
 * on 9001.
 */
import { endWithNpm, startTool } from './run.mjs';
import { settingArguments } from './settings.mjs';

const port = Number(process.env.PORT || 8100);
const host = process.env.HOST || 'localhost';
// The page's server hands "/api" on to the back end, one port up; see dev-proxy.mjs.
const env = { ...process.env, BACKEND_PORT: String(port + 1) };

const children = [
  startTool('tsx', ['watch', '--clear-screen=false', 'backend/main.ts'], {
    env: { ...env, PORT: env.BACKEND_PORT, HOST: '127.0.0.1' },
    stdio: ['ignore', 'inherit', 'inherit'],
  }),
  startTool(
    'ng',
    ['serve', `--port=${port}`, `--host=${host}`, ...settingArguments({ production: false })],
    { env },
  ),
];

endWithNpm();
const stop = () => children.forEach((child) => child.kill());
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop);
for (const child of children) {
  child.on('exit', (code) => {
    // The first code that isn't zero stays: after a 1, the exit of the child stopped next doesn't
    // replace it.
    process.exitCode ||= code;
    stop();
  });
}
