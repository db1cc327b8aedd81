/*
 * Tests an import from `importDecklist` down to the stored deck, and a few of its helpers alone.
 * `start` opens an import on a fake overlay and gives a hand-made modal component the props that
 * the service passed, so that the mode question, the building of the deck and the merge run
 * without a template. `finish` then plays one try with prepared lines in place of a parsed text,
 * and gives back the alert on top. It may run more than once for the same open modal.
 */
import { TestBed } from '@angular/core/testing';
import { menuBench } from '#cards/components/testing';
import { buildCard } from '#cards/core/testing';
import {
  CardListImporter,
  createImportResult,
  type Deck,
  DecksService,
  type ImportLine,
  type ImportZone,
} from '#decks/core';
import { buildDeck, buildEntry } from '#decks/core/testing';
import { ModalFactory } from '#platform';
import { FakeOverlay } from '#ui/testing';
import { DeckImport, type ImportMode } from './deck-import';
import { deckOfLines } from './deck-of-lines';
import { failedLines } from './failed-lines';
import { fitToFormat } from './fit-to-format';
import { ModalDeckImportComponent } from './modal-deck-import-component';

/**
 * A line that found its card. The quantity is on the card as well, because `deckOfLines` counts
 * copies from `card.quantity` and not from `parsed`.
 */
function lineOf(name: string, quantity: number, zone: ImportZone = 'main'): ImportLine {
  const parsed = { name, quantity, zone, details: { finish: 'nonfoil' as const } };
  return {
    number: 1,
    text: [`${quantity}`, name],
    parsed,
    card: { ...buildCard({ name }), quantity },
  };
}

/**
 * Without a card, `deckOfLines` skips the line and `failedLines` reports it by its parsed name.
 */
const missed = (name: string): ImportLine => ({ ...lineOf(name, 1), card: undefined });

async function start(fields: Partial<Deck>, mode: ImportMode) {
  const modal = new FakeOverlay('alert', {});
  // Settles when the service opens the modal. Before that there are no props to give to the
  // component.
  const created = Promise.withResolvers<object>();
  const create = async ({ componentProps }: { componentProps: object }) => {
    created.resolve(componentProps);
    return modal;
  };
  const bench = await menuBench(['desktop'], [{ provide: ModalFactory, useValue: { create } }]);
  const decks = TestBed.inject(DecksService);
  const { id } = decks.createDeck({ ...buildDeck(fields), id: undefined });
  const deck = () => decks.query.getEntity(id)!;
  // What a screen holds: a copy that lacks the entries whose cards were not found.
  const result = TestBed.inject(DeckImport).importDecklist({ ...deck(), main: [] }, { mode });
  // In this mode the question has to be answered first, or `create` is not reached. `result` stays
  // pending until the modal is dismissed, so it is handed out without an await.
  if (mode === 'prompt') await (await bench.overlays.top('alert')).press('Add cards');
  const component = TestBed.runInInjectionContext(() => new ModalDeckImportComponent());
  Object.assign(component, await created.promise, { modal });
  const finish = async (...lines: ImportLine[]) => {
    // With the type "csv", `failedLines` looks at the rows themselves. For a text it would go by
    // `failures` alone.
    vi.spyOn(TestBed.inject(CardListImporter), 'parse').mockResolvedValue(
      createImportResult({ type: 'csv', lines }),
    );
    // `import` does nothing while the text is empty. What the text says does not matter here, as
    // `parse` is replaced.
    component.list.text.set('pasted');
    // Not awaited, since `import` goes on to wait for its alert, which is still open when the test
    // reads it.
    void component.import();
    await bench.settle();
    return bench.overlays.top('alert');
  };
  return { deck, modal, component, result, finish };
}

describe('DeckImport', () => {
  const bolt = buildEntry('Bolt', 2, { details: { finish: 'nonfoil' } });

  it('merges into the stored deck, and lists each row that found no card', async () => {
    const { deck, finish } = await start({ main: [buildEntry('Unknown'), bolt] }, 'prompt');
    // Of these seven rows, two bring cards. The title row and the one marked `ignore` are passed
    // over, the two equal misses are listed once, and "stray", which has no parsed name, goes by
    // its text.
    const alert = await finish(
      { ...missed('Name'), text: ['Quantity', 'Name'] },
      lineOf('Bolt', 4),
      lineOf('Shock', 1),
      missed('<b>Blot'),
      missed('<b>Blot'),
      { ...missed('Commander'), ignore: true },
      { number: 8, text: ['stray'] },
    );
    // 2 Bolts held and 4 imported make 6. The unknown entry survives although the deck handed in
    // had an empty `main`, because the merge looks up the stored deck by its id.
    expect(deck().main.map(({ id, quantity }) => `${quantity} ${id}`)).toEqual([
      '1 unknown',
      '6 bolt',
      '1 shock',
    ]);
    expect(alert.options.header).toBe('Import result');
    expect(alert.message).toMatch(/imported:\s*<hr \/>\s*&lt;b&gt;Blot<br \/>stray$/);
  });

  it('names the lines that came in as another printing apart from those that did not', async () => {
    const { finish } = await start({}, 'overwrite');
    const bolt = lineOf('Bolt', 4);
    const parsed = { ...bolt.parsed!, set_code: 'm10', collector_number: '146' };
    // Passed in twice below, it is listed once, as the card's name, the set code in upper case,
    // the number and the finish that was lacking.
    const substitute = { ...bolt, parsed, isSubstitute: true, lacksFinish: 'foil' as const };
    const unsure = { ...lineOf('Shock', 1), text: ['1 Shock (2 foil)'], isUnsure: true };
    const alert = await finish(substitute, substitute, missed('Blot'), unsure);
    expect(alert.options.header).toBe('Import result');
    expect(alert.message).toMatch(
      /imported:\s*<hr \/>\s*Blot\s*<hr \/>\s*These cards were added, /,
    );
    expect(alert.message).toMatch(/finish:\s*<hr \/>\s*Bolt \(M10\) 146 foil\s*<hr \/>/);
    expect(alert.message).toMatch(/check:\s*<hr \/>\s*1 Shock \(2 foil\)$/);
  });

  it('merges a plain line into an entry without a finish, but not into a foil', async () => {
    const foil = buildEntry('Bolt', 1, { details: { finish: 'foil' } });
    const { deck, finish } = await start({ main: [foil, buildEntry('Shock', 2)] }, 'merge');
    // An entry without a finish counts as nonfoil, so 2 Shocks and 1 make 3. Bolt is held in foil
    // alone, so the 4 nonfoil copies become an entry of their own.
    await finish(lineOf('Shock', 1), lineOf('Bolt', 4));
    expect(deck().main.map(({ id, quantity }) => `${quantity} ${id}`)).toEqual([
      '1 bolt',
      '3 shock',
      '4 bolt',
    ]);
  });

  it.each([
    ['no commander', [], ['krenko']],
    ['a commander', [bolt], ['bolt']],
  ])('merges a list with a commander into a deck with %s', async (_, command, expected) => {
    const fields = { format: 'commander', main: [bolt], command };
    const { deck, finish } = await start(fields, 'merge');
    await finish({ ...lineOf('Krenko', 1), role: 'commander' }, lineOf('Shock', 1));
    // Krenko is adopted only where the command zone is empty. A deck that has a commander keeps it
    // and takes Krenko in as an ordinary card.
    expect(deck().command.map(({ id }) => id)).toEqual(expected);
    const { refId } = deck().command[0]!;
    // The command zone has to share its `refId` with an entry of the stored main deck.
    expect(deck().main.some((entry) => entry.refId === refId)).toBe(true);
  });

  it('says where the sideboard of a list went whose deck can have none', async () => {
    const lines = [lineOf('Shock', 1), lineOf('Bolt', 1, 'sb')];
    for (const [format, header] of [
      ['commander', 'Import result'],
      ['modern', 'Import success'],
    ]) {
      // Each round brings its own providers, which `TestBed` does not accept once something was
      // injected from it.
      TestBed.resetTestingModule();
      const { finish } = await start({ format }, 'merge');
      const alert = await finish(...lines);
      expect(alert.options.header).toBe(header);
      // The commander deck keeps 0 of the list's 1 sideboard card, which counts as a note and
      // changes the header. The modern deck keeps 1 of 1.
      expect(alert.message.includes('are in the main deck')).toBe(format === 'commander');
    }
  });

  it('lists the misses of a text as they were written', () => {
    const lines = [{ ...missed('lightning blot'), text: ['4 Lightning Blot (M10)'] }];
    // For a text, the lower-case `failures` are listed and the rows are not. The spelling is
    // looked up in the line's text regardless of case, which leaves the quantity and the set
    // behind.
    const result = createImportResult({ type: 'text', lines, failures: ['lightning blot'] });
    expect(failedLines(result, () => false)).toEqual(['Lightning Blot']);
  });

  it.each([
    ['maybe', { main: ['bolt'], command: ['bolt'], maybe: ['shock'] }],
    ['sb', { main: ['shock'], command: [], maybe: ['idea'] }],
  ] as const)('overwrites a commander deck with a list for "%s"', async (zone, expected) => {
    const fields = {
      format: 'commander',
      main: [bolt],
      command: [bolt],
      maybe: [buildEntry('Idea')],
    };
    const { deck, finish } = await start(fields, 'overwrite');
    // A list for "maybe" replaces the ideas and touches nothing else. One for "sb" ends up in
    // main, as the format has no sideboard, so main is replaced, the command zone is emptied and
    // the ideas stay.
    await finish(lineOf('Shock', 1, zone));
    const idsIn = (name: keyof typeof expected) => deck()[name].map(({ id }) => id);
    expect({ main: idsIn('main'), command: idsIn('command'), maybe: idsIn('maybe') }).toEqual(
      expected,
    );
  });

  it.each([
    ['commander', 2, ['a', 'b']],
    ['commander', 3, []],
    ['modern', 1, []],
  ])(
    'finds the commanders of a %s list with %i lines under the heading',
    async (format, count, ids) => {
      const { deck, finish } = await start({ format }, 'overwrite');
      // Three lines exceed the 2 that `MOST_OF_ROLE` allows, so none is marked. In modern the one
      // copy is made and then dropped by `fitToFormat`. The cards themselves stay in main each
      // time.
      await finish(
        ...['A', 'B', 'C'].map((name, at) => ({
          ...lineOf(name, 1),
          role: at < count ? ('commander' as const) : undefined,
        })),
      );
      const { main, command } = deck();
      expect(main).toHaveLength(3);
      expect(command.map(({ id }) => id)).toEqual(ids);
      expect(command.map(({ refId }) => refId)).toEqual(
        main.slice(0, ids.length).map(({ refId }) => refId),
      );
    },
  );

  it.each(['commander', 'modern'])('keeps the companion of a %s list', async (format) => {
    const { deck, finish } = await start({ format }, 'overwrite');
    await finish(lineOf('A', 1), { ...lineOf('Lurrus', 1, 'sb'), role: 'companion' });
    // The companion is the one card that a commander deck leaves in its sideboard, and modern
    // drops commanders from the command zone but not companions.
    const { main, sb, command } = deck();
    expect([main, sb, command].map((zone) => zone.map(({ id }) => id))).toEqual([
      ['a'],
      ['lurrus'],
      ['lurrus'],
    ]);
  });

  it('fits a list to a format that is chosen after the import', () => {
    const lines = [
      { ...lineOf('Krenko', 1), role: 'commander' as const },
      lineOf('Shock', 1),
      lineOf('Shock', 2, 'sb'),
      { ...lineOf('Lurrus', 1, 'sb'), role: 'companion' as const },
    ];
    // One list goes through three formats in turn, so a fit must not change it. If the 2 sideboard
    // Shocks were added to the list's own entry of 1, "gladiator" would start from 3 and end at 5.
    const list = deckOfLines(lines, undefined);
    const zonesIn = (format: string) => {
      const { main, sb, command } = fitToFormat(list, format);
      return [main, sb, command].map((zone) =>
        zone.map(({ id, quantity }) => `${quantity} ${id}`).join(),
      );
    };
    expect(zonesIn('commander')).toEqual(['1 krenko,3 shock', '1 lurrus', '1 krenko,1 lurrus']);
    expect(zonesIn('gladiator')).toEqual(['1 krenko,3 shock', '1 lurrus', '1 lurrus']);
    expect(zonesIn('modern')).toEqual(['1 krenko,1 shock', '2 shock,1 lurrus', '1 lurrus']);
  });

  it('keeps the printings of two sets apart, by whatever the list names them', () => {
    const printings = ['M10', 'M11'].map((set_name) => {
      const line = lineOf('Bolt', 2);
      const card = { ...line.card!, id: set_name };
      // Only `set_name` is given, without a code or number. That is enough for `deckOfLines` to
      // compare printings, which differ by id here, so 2 and 2 do not become 4.
      return { ...line, card, parsed: { ...line.parsed!, set_name } };
    });
    expect(deckOfLines(printings, undefined).main.map(({ id }) => id)).toEqual(['M10', 'M11']);
  });

  it('stays open after a try without cards, so that the corrected text still arrives', async () => {
    const { modal, result, finish } = await start({}, 'overwrite');
    // The handler answers false for a deck without cards, and the component returns before it
    // reaches `close`.
    expect([(await finish(missed('Blot'))).options.header, modal.open]).toEqual([
      'Import failed',
      true,
    ]);
    await finish(lineOf('Bolt', 4));
    // The failure of the first try is still noted, but a later success outweighs it, so the
    // promise resolves.
    expect((await result)?.main).toMatchObject([{ name: 'Bolt', quantity: 4 }]);
  });

  it('fails if it is closed after such a try', async () => {
    const { component, deck, result, finish } = await start({ main: [bolt] }, 'overwrite');
    await finish(missed('Blot'));
    // The rejection comes from the failed try before it. Without one, the same cancel would
    // resolve to undefined.
    component.cancel();
    await expect(result).rejects.toThrow('No deck was imported.');
    expect(deck().main).toEqual([bolt]);
  });
});
