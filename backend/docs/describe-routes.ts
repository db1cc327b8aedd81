/*
 * Turns a list of route options into the Markdown of the API document. The routes are filtered,
 * grouped by subject and sorted; each then becomes one list item, with its query and body schemas
 * rendered recursively in the manner of TypeScript, and a fixed introduction goes first. Nothing
 * but the routes and their order affects the text, so it can be compared with a stored file.
 */
import type { RouteOptions } from 'fastify';
import type { JsonSchema } from '../http/schema';

/**
 * Copied as it stands into the document, so an edit here needs the file written anew. It ends with
 * a line break, which together with the one that joins the parts leaves an empty line before the
 * first section.
 */
const INTRODUCTION = `# The back end's paths

Generated from the routes' schemas by \`npm run docs:api\`; a test fails when it is out of date.

A signed-in request carries the header \`Authorization: JWT <token>\`. A path with \`:userId\` is for that user alone, and one with the segment \`admin\` for administrators; some others check the sign-in themselves. \`?\` marks an optional field, and \`…\` a record that may hold further fields. \`/api/live\` is a WebSocket that speaks RES.

## What the answers must hold

One record comes as \`{ doc }\`, with \`null\` for one that doesn't exist or that the reader may not see. A device then drops its copy, if that is another user's (\`source\` "user"), as it does for each id that \`bulk\` was asked for and left out. A deck's changes are for its owner alone. A list comes as \`{ docs, totalDocs, nextPage }\`, with \`null\` for \`nextPage\` on the last page. A refusal has a JSON body: \`{ message }\`.

A back end that may come to serve other cards, as one that began with a sample, names its catalogue in the header \`quivane-catalogue\` of its answers. When the name changes, devices fetch their stored cards anew.

Devices edit decks and binders offline. A back end that breaks one of these rules loses edits:

- **Whole lists.** A user's list holds every record of theirs, whole. A page may be short, but \`totalDocs\` counts all. Answer with an error rather than with a part.
- **\`version\`** is a number that every save raises above both the stored one and the one that was sent. A save is answered with the record as it is now stored, with every field that was sent, also unknown ones. \`updated\` is the time of that save.
- **409** refuses a save whose \`version\` is below the stored one, and changes nothing. The device then fetches the newer record, and asks the user if both have changed. A binder's patch is refused so too if it doesn't fit the stored binder or leads to another checksum, upon which the device sends the binder whole.
- **\`lineage\`** lists the saves that a record was made from, latest first: the times of their \`updated\` in milliseconds, and the numbers from 1e14 on that devices add. A save joins the \`lineage\` and \`updated\` of the stored record and the sent one, and keeps the twenty highest of each kind. If neither \`lineage\` has the other's \`updated\`, and it is no older than the times there, the two have parted, as after an older backup was put back: refuse with 409, whatever the versions say.
- **\`deletions\`** says of each id whether its owner has deleted it, also if the back end never had it. Of what a list lacks, a device sends again what has \`false\` here, and removes the rest. So note every deletion for good, and forget it only when the record is saved again.
- **A tournament** is never refused with 409. Join the sent copy with the stored one as \`joinCopies\` in \`src/tournaments\` does: the later change of each result (\`scored\`), drop (\`marked\`) and round end (\`timed\`) stays. Answer with the joined tournament as \`doc\`, without which the save has failed, and with what could not be kept of both: \`contested\` lists the ids of matches, and \`pairedTwice\` is the number of a round that was paired differently in both.
- **413** refuses what is too large. The device tells the user, and tries again once the record has shrunk or a day has passed. Any other error is tried again with the next run.
`;

/** A schema in the manner of TypeScript: `{ ids: string[], page?: integer }`. */
function typeOf(schema: JsonSchema, depth = 0): string {
  // Alternatives are no level of nesting, so they keep the depth. A string or null under `anyOf`
  // gives `(string | null)`, and the parentheses let a following `[]` cover the whole choice.
  const choices = (schema['anyOf'] ?? schema['oneOf']) as JsonSchema[] | undefined;
  if (choices) return `(${choices.map((choice) => typeOf(choice, depth)).join(' | ')})`;
  // Written as JSON, so that strings keep their quotes: the values a and 1 give `("a" | 1)`.
  const values = schema['enum'] as unknown[] | undefined;
  if (values) return `(${values.map((value) => JSON.stringify(value)).join(' | ')})`;
  // `type` may be one name or a list of names, and a schema without one reads `any`. A list such
  // as array and null equals neither name below, so it comes out as plain words.
  const type = [schema['type'] ?? 'any'].flat().join(' | ');
  // The depth stays the same here too, so a list of records shows as much as a single record
  // would. Without `items` the result is `any[]`.
  if (type === 'array') return `${typeOf((schema['items'] ?? {}) as JsonSchema, depth)}[]`;
  if (type !== 'object') return type;

  // JSON Schema names the required fields, so a field that isn't in this list gets the `?`.
  const required = (schema['required'] ?? []) as string[];
  // Records at depth 0 and 1 are spelled out, and one at depth 2 is cut to `{…}`. So is a record
  // that names no properties, at whatever depth.
  const members = Object.entries((schema['properties'] ?? {}) as Record<string, JsonSchema>);
  // Decks and binders nest deeply, and their types in `src/` describe them better.
  if (depth > 1 || !members.length) return '{…}';
  const fields = members.map(
    ([name, member]) =>
      `${name}${required.includes(name) ? '' : '?'}: ${typeOf(member, depth + 1)}`,
  );
  // A record is open unless its schema says `false` outright, so a missing `additionalProperties`
  // also adds the `…`.
  return `{ ${[...fields, ...(schema['additionalProperties'] === false ? [] : ['…'])].join(', ')} }`;
}

function describeRoute({ method, url, schema, onRequest }: RouteOptions): string {
  // The guard is known by its function's name alone: renaming `admitAdmins`, or wrapping it in
  // another function, would drop the note from the document. `onRequest` may be absent, one hook
  // or a list, which `flat` evens out.
  const isGuarded = [onRequest ?? []].flat().some(({ name }) => name === 'admitAdmins');
  // A part without a schema gives an empty array, which `flatMap` drops, so such a route stays a
  // single line.
  const parts = Object.entries({ query: schema?.querystring, body: schema?.body }).flatMap(
    ([name, part]) => (part ? `\n  - ${name}: \`${typeOf(part as JsonSchema)}\`` : []),
  );
  return `- \`${[method].flat().join(', ')} ${url}\`${isGuarded ? ' (administrators)' : ''}${parts.join('')}`;
}

/** The text of `docs/api.md`. */
export function describeRoutes(routes: readonly RouteOptions[]): string {
  // Fastify can add a HEAD route beside a GET route, which would list the same path twice.
  const shown = routes.filter(({ method, url }) => method !== 'HEAD' && url.startsWith('/api'));
  // The subject is the first segment after `/api` or `/api/v1`: `/api/users/:userId/deletions`
  // belongs to `/api/users`, and `/api/v1/cards/:id` would belong to `/api/v1/cards`.
  const subjectOf = ({ url }: RouteOptions) => /^\/api(\/v1)?(\/[^/]+)?/.exec(url)?.[0] ?? url;
  // The locale is fixed so that the order doesn't depend on the machine. Within a section the
  // routes keep the order in which they were registered.
  const sections = [...Map.groupBy(shown, subjectOf)]
    .sort(([a], [b]) => a.localeCompare(b, 'en'))
    .map(([subject, own]) => `## ${subject}\n\n${own.map(describeRoute).join('\n')}\n`);
  return [INTRODUCTION, ...sections].join('\n');
}
