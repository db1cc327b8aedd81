import type { FastifyInstance } from 'fastify';
import type { CatalogueFacts } from '../catalogue/catalogue-tables';

export const CATALOGUE_HEADER = 'quivane-catalogue';

/** Tells devices that have stored cards of the sample when they are served real ones instead. */
export function nameCatalogue(server: FastifyInstance, { isSample }: CatalogueFacts): void {
  const name = isSample ? 'sample' : 'cards';
  server.addHook('onRequest', (_, reply, done) => {
    reply.header(CATALOGUE_HEADER, name);
    done();
  });
}
