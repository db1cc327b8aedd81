import type { AddressInfo } from 'node:net';
import { createServer } from './server';
import { readSettings } from './settings';

function describe(error: unknown): string {
  const { code, port, message } = error as NodeJS.ErrnoException & { port?: number };
  return code === 'EADDRINUSE'
    ? `Port ${port} is in use. Stop what runs there, or choose another one with PORT.`
    : message;
}

try {
  const settings = readSettings(process.env);
  const server = await createServer(settings);
  await server.listen({ port: settings.port, host: settings.host });
  const { port } = server.server.address() as AddressInfo;
  console.log(`Quivane is running at http://localhost:${port}`);
} catch (error) {
  console.error(describe(error));
  process.exit(1);
}
