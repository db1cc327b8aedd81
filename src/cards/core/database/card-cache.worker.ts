/*
 * Hands each posted request to one long-lived server, which posts its answers back.
 */
import type { CardCacheRequest } from './card-cache-messages';
import { CardCacheServer } from './card-cache-server';

const server = new CardCacheServer((answer) => postMessage(answer));

addEventListener('message', ({ data }: MessageEvent<CardCacheRequest>) => void server.handle(data));
