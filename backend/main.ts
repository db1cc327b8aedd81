import { existsSync } from 'node:fs';
import path from 'node:path';
import { openBackend } from './backend';
import { ownAddress } from './http/own-address';
import { openDatabase } from './open-database';
import { readAhead } from './search/read-ahead';
import { createServer } from './server';
import { readSettings } from './settings';

function describe(error: unknown): string {
  const { code, port, message } = error as NodeJS.ErrnoException & { port?: number };
  return code === 'EADDRINUSE'
    ? `Port ${port} is in use. Stop what runs there, or choose another one with PORT.`
    : message;
}

// Started by a test or a script, the back end ends with it, even if that one is killed.
for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) {
  process.on(event, () => process.exit());
}

try {
  const settings = readSettings(process.env);
  const database = openDatabase(settings.dataDir);
  // Closing takes the latest writes over from the "-wal" file, so that one file is a whole backup.
  process.on('exit', () => database.close());
  const backend = await openBackend(settings, database);
  const server = await createServer(backend);
  if (!existsSync(path.join(settings.appDir, 'index.html'))) {
    console.log(
      `There is no build in ${settings.appDir}, so only /api answers. Run "npm start", or name a build with APP_DIR.`,
    );
  }
  await server.listen({ port: settings.port, host: settings.host });
  console.log(`Quivane is running at ${ownAddress(server)}`);
  // Without it the first search is slower, no more.
  readAhead(backend.catalogue.index).catch((error) => console.error(describe(error)));
} catch (error) {
  console.error(describe(error));
  process.exit(1);
}
