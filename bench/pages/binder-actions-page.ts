/*
 * Times bulk work on a binder of 20,000 entries: importing them, selecting them all, and moving
 * them to another binder or a deck. The services are the application's own, except that menus,
 * pickers and dialogs are replaced by objects that answer at once. Those read the module's
 * variables, which the probe sets before each action. The probe is left on `globalThis` for a
 * caller to run in the page.
 */
import '@angular/compiler';
import { createApplication } from '@angular/platform-browser';
import { buildCard, provideStoredCards } from '#cards/core/testing';
import { BinderActionsService, BinderPickerService } from '#collection/actions';
import { type Binder, CollectionService } from '#collection/core';
import { AuthService } from '#core';
import { type Deck, DecksService } from '#decks/core';
import { DeckPickerService } from '#decks/picker';
import { NamedOutletService } from '#navigation';
import { ModalFactory } from '#platform';
import { type ActionMenu, ActionMenuService, PromptsService, UndoToastService } from '#ui';

const cards = Array.from({ length: 20_000 }, (_, index) =>
  buildCard({
    id: crypto.randomUUID(),
    oracle_id: crypto.randomUUID(),
    name: `Card ${index}`,
    queried: new Date(),
  }),
);
const lines = cards.map(({ id, oracle_id }) => {
  return { id, oracle_id, quantity: 2, details: { finish: 'nonfoil', condition: 'Mint' } };
});

// The menus and dialogs answer at once, so that only the work is measured.
let menu: ActionMenu;
/**
 * `pick` and `dialog` read `target` and `imported` when they are called, so a new value counts
 * from the next action on.
 */
let target: Binder | Deck;
let imported = lines;
const pick = async () => ({ selected: target });
const dialog = {
  present: async () => {},
  onDidDismiss: async () => ({ data: { cards: imported } }),
};
const providers = [
  provideStoredCards(cards),
  { provide: ActionMenuService, useValue: { show: (shown: ActionMenu) => (menu = shown) } },
  { provide: BinderPickerService, useValue: { chooseBinder: pick } },
  { provide: DeckPickerService, useValue: { chooseDeck: pick } },
  { provide: ModalFactory, useValue: { create: () => dialog } },
  { provide: NamedOutletService, useValue: {} },
  { provide: PromptsService, useValue: { doInSpinner: (work: () => unknown) => work() } },
  { provide: UndoToastService, useValue: { displayUndo: () => {} } },
];

/**
 * Looks in the menu shown last, so one has to be shown first. A label that isn't there throws.
 */
async function choose(label: string): Promise<void> {
  await menu.entries.find(({ text }) => text === label)!.handler!();
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

async function probe() {
  const { injector } = await createApplication({ providers });
  await injector.get(AuthService).ready();
  const [actions, collection] = [
    injector.get(BinderActionsService),
    injector.get(CollectionService),
  ];

  const importLines = async (count: number) => {
    // Each import starts from an empty collection. Clearing it and creating the binder stay
    // outside the measured time.
    collection.clear();
    const binder = await collection.createBinder({ type: 'haves' });
    imported = lines.slice(0, count);
    return { binder, time: await timed(() => actions.importCards(binder)) };
  };
  const medianImport = async (count: number) => {
    const times = [];
    for (let run = 0; run < 7; run++) times.push((await importLines(count)).time);
    // The fourth of seven sorted times is the median.
    return times.sort((a, b) => a - b)[3] ?? NaN;
  };
  const moveAll = async (label: string, createTarget: () => Deck | Promise<Binder>) => {
    const { binder } = await importLines(lines.length);
    // The target is created after the import because `importLines` clears the collection, which
    // would take an earlier binder with it.
    target = await createTarget();
    const showMenu = () => {
      // Read at each call, so that the menu is built for the selection as it is then.
      const selection = collection.query.ui.getEntity(binder.id)?.selectedCards;
      return actions.showBulkOperationsMenu(binder, selection);
    };
    const select = await timed(() => showMenu().then(() => choose('Select all entries')));
    const move = await timed(async () => {
      // The menu is shown again because the earlier one was built before the entries were
      // selected. The label is then looked up in whichever menu is the latest.
      await showMenu();
      await choose('Move to deck or binder...');
      await choose(label);
    });
    // A move that left entries in the binder would give a time that means nothing.
    if (collection.query.getEntity(binder.id)?.totalCards) throw new Error('Cards stayed behind.');
    return { select, move };
  };

  const toBinder = await moveAll('Move to Binder', () => collection.createBinder({}));
  const toDeck = await moveAll('Move to Deck', () => injector.get(DecksService).createDeck({}));
  const imports = { few: await medianImport(2000), many: await medianImport(20_000) };
  // The time for selecting is taken from the first move only; the second one's is dropped.
  return { select: toBinder.select, toBinder: toBinder.move, toDeck: toDeck.move, imports };
}

declare global {
  // Has to be `var`: TypeScript does not add a global `let` or `const` to the type of
  // `globalThis`.
  var binderActionsProbe: typeof probe | undefined;
}
globalThis.binderActionsProbe = probe;
