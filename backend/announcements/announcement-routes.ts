import type { FastifyInstance } from 'fastify';
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { isPlainRecord } from '#util';
import type { Backend } from '../backend';
import { Schema } from '../http/schema';

/** Whoever runs the back end publishes an announcement as this file in the data folder. */
const FILE = 'announcement.json';

interface Announcement {
  /** The versions of the application that get it; all of them when absent. */
  versions?: string[];
}

/** Reads the file at each call. A broken one is logged once, and counts as none. */
class AnnouncementFile {
  private problem = '';

  constructor(private readonly file: string) {}

  async read(): Promise<Announcement | undefined> {
    if (!existsSync(this.file)) return undefined;
    try {
      const announcement: unknown = JSON.parse(await readFile(this.file, 'utf8'));
      if (!isPlainRecord(announcement)) throw new Error('it holds no record');
      return announcement;
    } catch (error) {
      const problem = `${this.file} is not shown: ${(error as Error).message}`;
      if (problem !== this.problem) console.error(problem);
      this.problem = problem;
      return undefined;
    }
  }
}

export function announcementRoutes(server: FastifyInstance, { settings }: Backend): void {
  const file = new AnnouncementFile(path.join(settings.dataDir, FILE));

  server.get<{ Querystring: { version?: string } }>(
    '/api/v1/content/announcements',
    {
      schema: {
        querystring: Schema.record({}, { version: Schema.text(), platform: Schema.text() }),
      },
    },
    async ({ query: { version = '' } }) => {
      const announcement = await file.read();
      if (!announcement) return null;
      const { versions = [version], ...shown } = announcement;
      return [versions].flat().includes(version) ? { unified: true, ...shown } : null;
    },
  );
}
