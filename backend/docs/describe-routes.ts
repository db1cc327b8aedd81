import type { RouteOptions } from 'fastify';
import type { JsonSchema } from '../http/schema';

const INTRODUCTION = `# The back end's paths

Generated from the routes' schemas by \`npm run docs:api\`; a test fails when it is out of date.

A signed-in request carries the header \`Authorization: JWT <token>\`. A path with \`:userId\` is for that user alone, and one with the segment \`admin\` for administrators; some others check the sign-in themselves. \`?\` marks an optional field, and \`…\` a record that may hold further fields. \`/api/live\` is a WebSocket that speaks RES.
`;

/** A schema in the manner of TypeScript: `{ ids: string[], page?: integer }`. */
function typeOf(schema: JsonSchema, depth = 0): string {
  const choices = (schema['anyOf'] ?? schema['oneOf']) as JsonSchema[] | undefined;
  if (choices) return `(${choices.map((choice) => typeOf(choice, depth)).join(' | ')})`;
  const values = schema['enum'] as unknown[] | undefined;
  if (values) return `(${values.map((value) => JSON.stringify(value)).join(' | ')})`;
  const type = [schema['type'] ?? 'any'].flat().join(' | ');
  if (type === 'array') return `${typeOf((schema['items'] ?? {}) as JsonSchema, depth)}[]`;
  if (type !== 'object') return type;

  const required = (schema['required'] ?? []) as string[];
  const members = Object.entries((schema['properties'] ?? {}) as Record<string, JsonSchema>);
  // Decks and binders nest deeply, and their types in `src/` describe them better.
  if (depth > 1 || !members.length) return '{…}';
  const fields = members.map(
    ([name, member]) =>
      `${name}${required.includes(name) ? '' : '?'}: ${typeOf(member, depth + 1)}`,
  );
  return `{ ${[...fields, ...(schema['additionalProperties'] === false ? [] : ['…'])].join(', ')} }`;
}

function describeRoute({ method, url, schema, onRequest }: RouteOptions): string {
  const isGuarded = [onRequest ?? []].flat().some(({ name }) => name === 'admitAdmins');
  const parts = Object.entries({ query: schema?.querystring, body: schema?.body }).flatMap(
    ([name, part]) => (part ? `\n  - ${name}: \`${typeOf(part as JsonSchema)}\`` : []),
  );
  return `- \`${[method].flat().join(', ')} ${url}\`${isGuarded ? ' (administrators)' : ''}${parts.join('')}`;
}

/** The text of `docs/api.md`. */
export function describeRoutes(routes: readonly RouteOptions[]): string {
  const shown = routes.filter(({ method, url }) => method !== 'HEAD' && url.startsWith('/api'));
  const subjectOf = ({ url }: RouteOptions) => /^\/api(\/v1)?(\/[^/]+)?/.exec(url)?.[0] ?? url;
  const sections = [...Map.groupBy(shown, subjectOf)]
    .sort(([a], [b]) => a.localeCompare(b, 'en'))
    .map(([subject, own]) => `## ${subject}\n\n${own.map(describeRoute).join('\n')}\n`);
  return [INTRODUCTION, ...sections].join('\n');
}
