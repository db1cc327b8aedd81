import type { FastifyInstance, FastifyReply } from 'fastify';
import type { Backend } from '../backend';
import { CHANNEL_LOGOS, channelLogoAt } from '../content/channel-logos';
import { drawCard, drawScene, drawSetSymbol } from '../drawing';
import { CacheControl } from '../http/cache-control';
import { HttpError } from '../http/http-error';
import { Schema } from '../http/schema';
import { DRAWN_PICTURES, readDrawnUrl } from './picture-urls';

/** The fixed images of the home page, which only the proxy serves. */
const SCENE_URL = /^\/api\/images\/scenes\/([\w-]+)\.svg$/;

function sendSvg(reply: FastifyReply, svg: string): FastifyReply {
  return (
    reply
      .type('image/svg+xml; charset=utf-8')
      .header('cache-control', CacheControl.forGood)
      // Opened as a page of its own, an image must not be able to run anything.
      .header('content-security-policy', "default-src 'none'; style-src 'unsafe-inline'")
      .send(svg)
  );
}

/** Drawn images fit every size as they are, so the proxy has no use for its size parameters. */
export function pictureRoutes(server: FastifyInstance, { catalogue, settings }: Backend): void {
  const remoteOrigins = new Set(
    settings.pictures === 'remote' ? catalogue.facts.pictureOrigins : [],
  );

  /** Answers with the first of the images that exists. */
  function sendPicture(reply: FastifyReply, urls: string[]): FastifyReply {
    for (const url of urls) {
      const drawn = readDrawnUrl(url);
      const card = drawn && catalogue.byId(drawn.id);
      if (drawn && card?.card_faces[drawn.face]) return sendSvg(reply, drawCard(card, drawn));
      const logo = channelLogoAt(url);
      if (logo) return sendSvg(reply, logo);
      const scene = drawScene(SCENE_URL.exec(url)?.[1] ?? '');
      if (scene) return sendSvg(reply, scene);
      const remote = URL.parse(url);
      if (remote && remoteOrigins.has(remote.origin)) {
        return reply.header('cache-control', CacheControl.forGood).redirect(remote.href);
      }
    }
    throw new HttpError(404, 'There is no such picture.');
  }

  server.get<{ Querystring: { url: string; default?: string } }>(
    '/api/images/resize',
    {
      schema: {
        querystring: Schema.record({ url: Schema.text(2000) }, { default: Schema.text(2000) }),
      },
    },
    ({ query }, reply) => sendPicture(reply, [query.url, query.default ?? '']),
  );

  for (const folder of [DRAWN_PICTURES, CHANNEL_LOGOS]) {
    server.get<{ Params: { '*': string } }>(
      `${folder}/*`,
      { schema: { params: Schema.record({ '*': Schema.text() }) } },
      ({ params }, reply) => sendPicture(reply, [`${folder}/${params['*']}`]),
    );
  }

  // Any code has a symbol: stored decks may name sets of a catalogue that has been replaced since.
  server.get<{ Params: { code: string } }>(
    '/api/images/sets/:code(^\\w{1,16}).svg',
    { schema: { params: Schema.record({ code: Schema.id }) } },
    ({ params }, reply) => sendSvg(reply, drawSetSymbol(params.code.toLowerCase())),
  );
}
