import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';

const INLINE_SCRIPT = /<script\b[^>]*>([^]*?)<\/script>/gi;

function inlineScriptHashes(page: string): string[] {
  return [...page.matchAll(INLINE_SCRIPT)]
    .flatMap(([, script]) => script || [])
    .map((script) => script.replace(/\r\n?/g, '\n')) // As the browser's parser does.
    .map((script) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`);
}

/** The origins of the services that were set up for the build; `scripts/builds.mjs` lists them. */
function serviceOrigins(appDir: string): string[] {
  const file = path.join(appDir, '.script-origins.json');
  return existsSync(file) ? (JSON.parse(readFileSync(file, 'utf8')) as string[]) : [];
}

/**
 * The content security policy of the application's page, read from the build as it is now. It
 * limits scripts alone: images, back ends, forms and embedding pages may be anywhere.
 */
export function pagePolicy(appDir: string, scriptHosts: readonly string[]): string {
  const page = readFileSync(path.join(appDir, 'index.html'), 'utf8');
  const scripts = [
    "'self'",
    ...inlineScriptHashes(page),
    ...serviceOrigins(appDir),
    ...scriptHosts,
  ];
  return `object-src 'none'; base-uri 'self'; script-src ${scripts.join(' ')}`;
}
