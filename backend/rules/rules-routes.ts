import type { FastifyInstance } from 'fastify';
import { GLOSSARY } from './glossary';
import { RULES } from './rules';

/** Devices fetch the rules again when this changes: set it whenever their text does. */
const UPDATED = '2026-01-01T00:00:00.000Z';

export function rulesRoutes(server: FastifyInstance): void {
  server.get('/api/rules', { schema: {} }, () => ({
    ...RULES,
    Glossary: GLOSSARY,
    metadata: { effective: UPDATED, updated: UPDATED },
  }));

  server.get('/api/rules/updated', { schema: {} }, () => UPDATED);
}
