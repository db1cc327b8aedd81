import type { FastifyReply } from 'fastify';
import { randomUUID } from 'node:crypto';
import { LOGO, pageStyle } from './page-look';

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

export interface HtmlPage {
  title: string;
  /** Markup, in which every outside text has been escaped. */
  body: string;
  /** The only script that the page may run. */
  script?: string;
}

/** Sends one of the few pages that the back end shows itself. Their URLs stay private. */
export function sendHtmlPage(reply: FastifyReply, { title, body, script }: HtmlPage): FastifyReply {
  const nonce = randomUUID();
  return reply.type('text/html; charset=utf-8').headers({
    'cache-control': 'no-store',
    'referrer-policy': 'no-referrer',
    'content-security-policy': `default-src 'none'; img-src 'self'; font-src data:; style-src 'nonce-${nonce}'; script-src 'nonce-${nonce}'; frame-ancestors 'none'`,
  }).send(`<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeHtml(title)} · Quivane</title>
<link rel="icon" href="/icon.svg">
<style nonce="${nonce}">${pageStyle()}</style>
<main>${LOGO}<h1>${escapeHtml(title)}</h1>${body}</main>
${script ? `<script nonce="${nonce}">${script}</script>` : ''}
</html>`);
}
