/*
 * Registers the routes for news, reports, personal lists and the HTML pages behind the links. They
 * all draw on `content()`, which builds the sample news once a day and keeps them in memory; the
 * database holds just what users add, by id. Ids from a request go through `withId` before they
 * are written or shown, so an unknown one ends in a 404. The tables are created while the routes
 * are registered, before a request can use them.
 */
import type { FastifyInstance } from 'fastify';
import type { Article } from '#news/core/pure';
import { Time } from '#util';
import type { Backend } from '../backend';
import { sendHtmlPage } from '../http/html-page';
import { HttpError } from '../http/http-error';
import { publicAddress } from '../http/own-address';
import { PAGE_QUERY, pageFromZero } from '../http/paging';
import { Schema } from '../http/schema';
import { foldLoosely } from '../search/fold';
import { articlePage, channelPage } from './content-pages';
import { type Content, CONTENT_PAGES, sampleContent } from './sample-content';

const PAGE_SIZE = 20;
const BY_ID = Schema.record({ id: Schema.id });

interface ById {
  Params: { id: string };
}

/** News: articles, channels and featured items, and what users report, save and subscribe to. */
export function contentRoutes(server: FastifyInstance, backend: Backend): void {
  const { catalogue, database, sessions } = backend;
  // Shared by all requests. It is filled by the first one, not at registration.
  let today: { day: number; content: Content } | undefined;

  function content(): Content {
    // Whole days since 1970 in UTC, so the news change at midnight UTC, whatever the server's time
    // zone.
    const day = Math.floor(Date.now() / Time.DAY);
    if (today?.day !== day) {
      today = {
        day,
        content: sampleContent(catalogue, publicAddress(server, backend.settings), day),
      };
    }
    return today.content;
  }

  server.get('/api/v1/content/items/featured', () => ({ docs: content().featured }));
  server.get('/api/v1/content/articles/feeds', () => content().feeds);

  server.get<{ Querystring: { page?: number; text?: string } }>(
    '/api/v1/content/articles/all',
    { schema: { querystring: Schema.record({}, { page: PAGE_QUERY.page, text: Schema.text() }) } },
    ({ query: { page, text = '' } }) => {
      // Filtering comes before paging, so the page numbers count the articles found.
      const found = content().articles.filter((article) => hasWords(article, text));
      return pageFromZero(found, { page, limit: PAGE_SIZE }, (article) => article);
    },
  );

  // One row for each article and reporter. All visitors count as the one reporter "".
  database.exec(`CREATE TABLE IF NOT EXISTS article_reports (
    article_id TEXT NOT NULL,
    reporter TEXT NOT NULL,
    reported TEXT NOT NULL,
    PRIMARY KEY (article_id, reporter)
  )`);
  server.put<ById>(
    '/api/v1/content/articles/:id/report',
    { schema: { params: BY_ID, body: Schema.record({ inappropriate: { const: true } }) } },
    (request) => {
      // `withId` runs while the arguments are put together, so an unknown article throws before
      // anything is written. REPLACE lets a repeated report renew its time instead of failing on
      // the primary key.
      database.run(
        'INSERT OR REPLACE INTO article_reports VALUES (?, ?, ?)',
        withId(content().articles, request.params.id).id,
        sessions.find(request)?.userId ?? '',
        new Date().toISOString(),
      );
      return 'Reported.';
    },
  );

  // The items are passed as functions, not as lists, or the routes would hold on to the news of
  // the day on which they were registered.
  userListRoutes(server, backend, 'saved', () => content().articles);
  userListRoutes(server, backend, 'feeds', () => content().feeds);

  server.get<ById & { Querystring: { video?: boolean } }>(
    `${CONTENT_PAGES}/articles/:id`,
    { schema: { params: BY_ID, querystring: Schema.record({}, { video: Schema.flag }) } },
    ({ params, query }, reply) => {
      const { articles, deckNames } = content();
      return sendHtmlPage(
        reply,
        articlePage(withId(articles, params.id), deckNames, !!query.video),
      );
    },
  );
  server.get<ById>(
    `${CONTENT_PAGES}/channels/:id`,
    { schema: { params: BY_ID } },
    ({ params }, reply) => sendHtmlPage(reply, channelPage(withId(content().feeds, params.id))),
  );
}

/** A user's saved articles or subscribed channels. Every route answers with the whole list. */
function userListRoutes(
  server: FastifyInstance,
  { database }: Backend,
  list: 'saved' | 'feeds',
  items: () => readonly { id: string }[],
): void {
  // Both lists share this table and differ in the `list` column, so the second call finds it
  // already there. A user's choices go when the user is deleted.
  database.exec(`CREATE TABLE IF NOT EXISTS content_choices (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    list TEXT NOT NULL,
    item_id TEXT NOT NULL,
    PRIMARY KEY (user_id, list, item_id)
  )`);
  const path = `/api/v1/users/:userId/articles/${list}`;

  function listOf(userId: string) {
    const sql = 'SELECT item_id AS id FROM content_choices WHERE user_id = ? AND list = ?';
    const ids = new Set(database.all<{ id: string }>(sql, userId, list).map(({ id }) => id));
    // Filtering the items, not the stored ids, gives the order of the news and leaves out stored
    // ids that no longer have an item.
    return { docs: items().filter(({ id }) => ids.has(id)) };
  }

  server.get<{ Params: { userId: string } }>(
    path,
    { schema: { params: Schema.record({ userId: Schema.id }) } },
    ({ params }) => listOf(params.userId),
  );
  // Both statements take user, list and item in this order, which is why one handler can run
  // either. Saving twice or deleting what was not saved changes nothing and still answers with the
  // list.
  for (const [method, sql] of [
    ['POST', 'INSERT OR IGNORE INTO content_choices VALUES (?, ?, ?)'],
    ['DELETE', 'DELETE FROM content_choices WHERE user_id = ? AND list = ? AND item_id = ?'],
  ] as const) {
    server.route<{ Params: { userId: string; id: string } }>({
      method,
      url: `${path}/:id`,
      schema: { params: Schema.record({ userId: Schema.id, id: Schema.id }) },
      handler: ({ params: { userId, id } }) => {
        // The id must be among the present items for DELETE too, or the answer is 404.
        database.run(sql, userId, list, withId(items(), id).id);
        return listOf(userId);
      },
    });
  }
}

function withId<Item extends { id: string }>(items: readonly Item[], id: string): Item {
  const item = items.find((candidate) => candidate.id === id);
  if (!item) throw new HttpError(404, 'There is no such article or channel.');
  return item;
}

/** Whether every word of the text occurs in the article. */
function hasWords({ title, description, author }: Article, text: string): boolean {
  // The line breaks keep the end of one field and the start of the next from forming a word
  // together.
  const searched = foldLoosely([title, description, author].join('\n'));
  // Both sides are folded alike. Words match anywhere, so "burn" also finds "burning". Splitting
  // an empty text gives one empty word, which every article includes: without a search text all
  // are found.
  return foldLoosely(text)
    .split(/\s+/)
    .every((word) => searched.includes(word));
}
