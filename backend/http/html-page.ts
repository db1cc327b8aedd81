import type { FastifyReply } from 'fastify';
import { randomUUID } from 'node:crypto';

/** The night theme in a few lines: these pages must work without a build of the application. */
const STYLE = `
  :root { color-scheme: dark; background: #0c1229; color: #e6e9f2; font: 1rem/1.5 system-ui, sans-serif }
  main { max-width: 24rem; margin: 15vh auto 0; padding: 0 1.5rem }
  h1 { font: 600 1.75rem/1.2 Georgia, serif }
  p { color: #b1b9cd }
  a { color: #8bf0d1 }
  label, input, button { display: block; box-sizing: border-box; width: 100%; font: inherit }
  input, button { min-height: 44px; margin: 0.25rem 0 1rem; padding: 0 0.75rem; border-radius: 10px }
  input { border: 1px solid #60687f; background: #1b2340; color: inherit }
  button { border: 0; background: #8bf0d1; color: #001c1b; font-weight: 600; cursor: pointer }
  :focus-visible { outline: 2px solid #8bf0d1; outline-offset: 2px }`;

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

/** Sends one of the few pages that the back end shows itself. Their addresses stay private. */
export function sendHtmlPage(reply: FastifyReply, { title, body, script }: HtmlPage): FastifyReply {
  const nonce = randomUUID();
  return reply.type('text/html; charset=utf-8').headers({
    'cache-control': 'no-store',
    'referrer-policy': 'no-referrer',
    'content-security-policy': `default-src 'none'; img-src 'self'; style-src 'nonce-${nonce}'; script-src 'nonce-${nonce}'; frame-ancestors 'none'`,
  }).send(`<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeHtml(title)} · Quivane</title>
<link rel="icon" href="/icon.svg">
<style nonce="${nonce}">${STYLE}</style>
<main><h1>${escapeHtml(title)}</h1>${body}</main>
${script ? `<script nonce="${nonce}">${script}</script>` : ''}
</html>`);
}
