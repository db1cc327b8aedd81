/*
 * Starts the back end on an empty temporary directory, collects the options of its routes while
 * the server is built, and compares the text made of them with docs/api.md.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { RouteOptions } from 'fastify';
import { openBackend } from '../backend';
import { createServer } from '../server';
import { readSettings } from '../settings';
import { describeRoutes } from './describe-routes';

it('has every path in docs/api.md (`npm run docs:api` writes it anew)', async () => {
  const dataDir = mkdtempSync(path.join(tmpdir(), 'quivane-'));
  // Registered before the back end opens, so the directory goes even if opening fails.
  onTestFinished(() => rmSync(dataDir, { recursive: true, force: true }));
  const routes: RouteOptions[] = [];
  const backend = await openBackend(readSettings({ DATA_DIR: dataDir }));
  const server = await createServer(backend, (route) => routes.push(route));
  await server.close();
  await expect(describeRoutes(routes)).toMatchFileSnapshot('../../docs/api.md');
}, 60_000);
