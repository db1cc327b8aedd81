import type { FastifyInstance } from 'fastify';
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import type { Backend } from '../backend';
import { Schema } from '../http/schema';

/** Whoever runs the back end publishes an announcement as this file in the data folder. */
const FILE = 'announcement.json';

interface Announcement {
  /** The versions of the application that get it; all of them when absent. */
  versions?: string[];
}

export function announcementRoutes(server: FastifyInstance, { settings }: Backend): void {
  const file = path.join(settings.dataDir, FILE);

  server.get<{ Querystring: { version?: string } }>(
    '/api/v1/content/announcements',
    {
      schema: {
        querystring: Schema.record({}, { version: Schema.text(), platform: Schema.text() }),
      },
    },
    async ({ query: { version = '' } }) => {
      if (!existsSync(file)) return null;
      const { versions, ...announcement } = JSON.parse(
        await readFile(file, 'utf8'),
      ) as Announcement;
      return !versions || versions.includes(version) ? { unified: true, ...announcement } : null;
    },
  );
}
