import type { Browser } from '@playwright/test';
import { SAMPLE_DECK_IDS, type TestAccount } from '#backend/testing';
import { SAMPLE_BINDER_IDS } from '#collection/core/pure';
import { SAMPLE_EVENT_ID } from '../../backend/events/sample-event';
import { bundle } from '../../bench/bundle';
import { saveBinder } from './binders';
import { findCards } from './catalogue';
import { serverDecks } from './deck-editor';
import { sampleDeck } from './deck-owner';
import type { Server } from './server';

type Sample = Awaited<ReturnType<typeof sampleFor>>;

/** Every path of the route tables, as "cards/sets/:setCode" or, in a named outlet, "tools>tools/life". */
export async function routePatterns(browser: Browser): Promise<string[]> {
  const content = await bundle('../e2e/support/route-patterns-page.ts');
  const page = await browser.newPage();
  try {
    await page.route('**', (route) => route.fulfill({ contentType: 'text/html', body: '' }));
    await page.goto('http://localhost/');
    await page.addScriptTag({ type: 'module', content });
    await page.waitForFunction(() => 'routePatterns' in globalThis);
    return await page.evaluate('routePatterns()');
  } finally {
    await page.close();
  }
}

/** Records to open. An account gets a deck and a binder of its own; a visitor sees the sample's. */
export async function sampleFor(server: Server, account?: TestAccount) {
  const first = async (path: string) =>
    (await server.request<{ docs: { id: string }[] }>(`GET /api/metagame/${path}`)).body.docs[0]!
      .id;
  const burn = await sampleDeck(server, SAMPLE_DECK_IDS.burn);
  const cards = await findCards(server, 'name="Lightning Bolt"');
  const card = cards.find(({ id }) => burn.main?.some((entry) => entry.id === id))!;
  const shelf = await findCards(server, `set_code=${card.set_code}`);
  const deck = account ? crypto.randomUUID() : SAMPLE_DECK_IDS.burn;
  if (account) await serverDecks(server, account).put({ ...(burn as object), id: deck });
  return {
    card,
    deck,
    binder: account
      ? await saveBinder(
          server,
          account,
          shelf.map((card) => [card, 3]),
        )
      : SAMPLE_BINDER_IDS[0],
    archetype: await first('archetypes/Modern'),
    result: await first('results'),
  };
}

/** What ":id" stands for, by the first pattern that fits. */
const IDS: [RegExp, (sample: Sample) => string][] = [
  [/tourneys\/player/, () => '70c00000-0000-4000-8000-000000000101'],
  [/tourneys/, () => SAMPLE_EVENT_ID],
  [/metagame\/results/, ({ result }) => result],
  [/metagame/, ({ archetype }) => archetype],
  [/collection|cards\/(search-options|sets-stats)/, ({ binder }) => binder],
  [/decks|simulate\/deck/, ({ deck }) => deck],
];

function valueOf(name: string, pattern: string, sample: Sample): string {
  const { card, deck } = sample;
  const values: Record<string, string | undefined> = {
    id: IDS.find(([fits]) => fits.test(pattern))?.[1](sample),
    // "decks/:name" is the short form, which has the id in the name's place.
    name: pattern === 'decks/:name' ? deck : 'sample',
    code: pattern.includes('simulate') ? 'no-such-table' : card.set_code,
    realtimeId: 'no-such-table',
    segment: pattern.includes('decklist-tools') ? 'needed cards' : 'changes',
    deckId: deck,
    zone: 'main',
    cardId: card.id,
    setcode: card.set_code,
    setCode: card.set_code,
    number: card.collector_number,
    mode: 'spoiler',
    format: 'Modern',
  };
  const value = values[name];
  if (!value) throw new Error(`There is no sample for ":${name}" in "${pattern}".`);
  return encodeURIComponent(value);
}

/** The page beside which users meet a page of a named outlet. */
function pageBeside(pattern: string, { deck, binder }: Sample): string {
  const hasId = /:(id|deckId)/.test(pattern);
  if (/>(decks|cards\/details\/deck)/.test(pattern) && hasId) return `decks/sample/${deck}`;
  if (pattern.includes('>collection') && hasId) return `collection/${binder}`;
  if (/>tourneys\/(player|tools)/.test(pattern)) return `tourneys/${SAMPLE_EVENT_ID}`;
  return /detail>(metagame|decks|collection|news|simulate|tourneys)/.exec(pattern)?.[1] ?? 'cards';
}

/** A URL that opens the pattern. Fails for a parameter that it has no sample for. */
export function urlOf(pattern: string, sample: Sample): string {
  const filled = pattern.replace(/:(\w+)/g, (_, name: string) => valueOf(name, pattern, sample));
  const [outlet, path] = filled.split('>');
  return path ? `/${pageBeside(pattern, sample)}(${outlet}:${path})` : `/${filled}`;
}
