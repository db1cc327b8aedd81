/*
 * Turns the fixed lists of sample channels, articles and decks into the news of a given day.
 * Channels and decks are built first, since each article looks up its channel and the URLs of its
 * linked decks among them. Apart from the day, the origin and the catalogue nothing varies:
 * authors and scores come from a generator seeded with the article's id.
 */
import type { Article, ContentFeed, FeaturedContentItem } from '#news/core/pure';
import { Time, Urls } from '#util';
import type { Catalogue } from '../catalogue/catalogue';
import { SAMPLE_DECK_IDS } from '../decks/sample-deck-ids';
import { sampleDecks } from '../decks/sample-decks';
import { SeededRandom } from '../random/seeded-random';
import { CHANNEL_LOGOS } from './channel-logos';
import { SAMPLE_ARTICLES, type SampleArticle } from './sample-articles';
import { SAMPLE_CHANNELS, type SampleChannel } from './sample-channels';

/** The path of the pages that stand in for the publishers' sites. */
export const CONTENT_PAGES = '/api/news';

/**
 * Article 0 appears at midnight, article 1 at 07:00 the day before and article 2 at 14:00 the day
 * before that.
 */
const BETWEEN_ARTICLES = 17 * Time.HOUR;
/**
 * The empty name stands for an article without an author.
 */
const AUTHORS = ['Mara Quill', 'Tobin Ashgrove', 'Ilse Fenwick', 'Oren Lampwright', ''];
/**
 * Must equal the id made from the title of an article; otherwise nothing is featured.
 */
const FEATURED_ARTICLE = 'boros-burn-counting-to-twenty';

export interface Content {
  feeds: ContentFeed[];
  /** Newest first. */
  articles: Article[];
  featured: FeaturedContentItem[];
  /** The names of the linked decks, by URL. */
  deckNames: Map<string, string>;
}

/** The news as they stand on a day, counted from 1970. Links lead to `origin`. */
export function sampleContent(catalogue: Catalogue, origin: string, day: number): Content {
  // The start of the day in UTC. No article is dated later, so none lies in the future.
  const midnight = day * Time.DAY;
  const feeds = Object.entries(SAMPLE_CHANNELS).map(([id, channel]) => toFeed(id, channel, origin));
  // A bulk card file may lack the cards of a sample deck, which is then not there to be linked.
  const decks = sampleDecks(catalogue).map(({ id, name = '' }) => ({
    id,
    name,
    url: `${origin}/decks/${Urls.urlify(name)}/${id}`,
  }));

  const toArticle = ([channel, title, description, card, ...linked]: SampleArticle, at: number) => {
    // Users' saved articles and reports are stored under this id, so a changed title cuts them off
    // from the article.
    const id = Urls.urlify(title);
    const url = `${origin}${CONTENT_PAGES}/articles/${id}`;
    // A new generator for each article keeps its author and score the same when other articles are
    // added or moved.
    const random = new SeededRandom(id);
    const feed = feeds.find((candidate) => candidate.id === channel);
    return {
      id,
      title,
      url,
      description,
      imageurl: catalogue.byName(card)?.card_faces[0]?.image_uris?.art_crop ?? '',
      published: new Date(midnight - at * BETWEEN_ARTICLES).toISOString(),
      author: feed?.type === 'internal' ? feed.name : random.pick(AUTHORS),
      links: linked.flatMap(
        (key) => decks.find(({ id }) => id === SAMPLE_DECK_IDS[key])?.url ?? [],
      ),
      score: random.whole(-20, 2400),
      video: channel === 'workshop' && linked.length ? { url: `${url}?video=true` } : undefined,
      feed,
    };
  };

  // The position in SAMPLE_ARTICLES sets the date, so that list must run from newest to oldest.
  const articles: Article[] = SAMPLE_ARTICLES.map(toArticle);
  const expires = new Date(midnight + 7 * Time.DAY).toISOString();
  const featured = articles
    .filter(({ id }) => id === FEATURED_ARTICLE)
    .map(({ title, url, imageurl }) => ({ title, url, imageurl, label: 'article', expires }));
  return { feeds, articles, featured, deckNames: new Map(decks.map((one) => [one.url, one.name])) };
}

function toFeed(id: string, channel: SampleChannel, origin: string): ContentFeed {
  const { name, type, description = '', promoted = false, hasSite } = channel;
  // Stays empty for a channel without a site. The logo below gets a path without the origin.
  const siteurl = hasSite ? `${origin}${CONTENT_PAGES}/channels/${id}` : '';
  return { id, name, type, description, promoted, siteurl, logourl: `${CHANNEL_LOGOS}/${id}.svg` };
}
