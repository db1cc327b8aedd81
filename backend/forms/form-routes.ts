import type { FastifyInstance } from 'fastify';
import { formBridgeCheck } from '#util';
import type { Backend } from '../backend';
import { escapeHtml, sendHtmlPage } from '../http/html-page';
import { HttpError } from '../http/http-error';
import { Schema } from '../http/schema';

/** The target URL, the check value, the nonce and the form data as JSON. */
type BridgeQuery = Record<'a' | 'k' | 'n' | 'f', string>;

function fieldsOf(json: string): [string, string][] {
  try {
    return Object.entries(JSON.parse(json) as object).map(([name, value]) => [name, String(value)]);
  } catch {
    throw new HttpError(400, 'The form data is no JSON record.');
  }
}

/** A native shell can only open a URL in the browser; this page turns that into a POST. */
export function formRoutes(server: FastifyInstance, { settings }: Backend): void {
  const text = Schema.text(15_000);

  server.get<{ Querystring: BridgeQuery }>(
    '/api/forms/submit',
    { schema: { querystring: Schema.record({ a: text, k: text, n: text, f: text }) } },
    ({ query: { a, k, n, f } }, reply) => {
      if (k !== formBridgeCheck(a, f, n)) throw new HttpError(400, 'The check value is wrong.');
      const target = URL.parse(a);
      if (!target || !/^https?:$/.test(target.protocol)) {
        throw new HttpError(400, 'A form can only go to an http or https address.');
      }
      const inputs = fieldsOf(f).map(
        ([name, value]) =>
          `<input type="hidden" name="${escapeHtml(name)}" value="${escapeHtml(value)}">`,
      );
      // Anybody can work out the check value, so a link to this page may come from anywhere.
      const isVendor = settings.vendorHosts.includes(target.host);
      return sendHtmlPage(reply, {
        title: `On to ${target.host}`,
        body: `<form method="post" action="${escapeHtml(target.href)}">${inputs.join('')}<button>Continue</button></form>`,
        // A field named "submit" would hide the form's own method.
        script: isVendor ? 'HTMLFormElement.prototype.submit.call(document.forms[0])' : undefined,
      });
    },
  );
}
