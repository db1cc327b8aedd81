/*
 * Drives the deck menus as a user would: a test stores a deck, opens a menu, chooses labels, and
 * compares the stored deck with what it expects, often after pressing Undo in the toast. The start
 * function builds the bench and the helpers that the tests share. The helpers read the deck from
 * the store at each call, because an edit replaces the deck object and an older reference would
 * show the state before it. One test draws random decks and steps; the others fix a single case
 * each.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { of } from 'rxjs';
import { CardActionsService } from '#cards/components';
import { menuBench } from '#cards/components/testing';
import type { Card } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { CardPickerService } from '#search/picker';
import {
  ALL_ZONES,
  countZone,
  type Deck,
  type DeckCard,
  DecksService,
  type DeckZone,
} from '#decks/core';
import { buildDeck, buildEntry } from '#decks/core/testing';
import { DeckActionsService } from './deck-actions-service';
import { TagEdits } from './edits/tag-edits';
import type { ZoneEntry } from './deck-menu-options';

const CARDS = [
  buildCard({ name: 'Bolt' }),
  buildCard({ name: 'Shock' }),
  buildCard({ name: 'Mountain' }),
  buildCard({ name: 'Lurrus', oracle_text: 'Companion — Cheap permanents only.' }),
];
const REPRINT = buildCard({ name: 'Bolt', id: 'reprint', set_name: 'Second Set' });

async function start(fields: Partial<Deck> = {}) {
  // Stands in for the card picker: any request for a printing is answered at once with the reprint
  // in etched finish.
  const chooseCardVersion = async () => ({ selected: REPRINT, finish: 'etched' });
  const bench = await menuBench(
    ['desktop'],
    [{ provide: CardPickerService, useValue: { chooseCardVersion } }],
  );
  const decks = TestBed.inject(DecksService);
  const actions = TestBed.inject(DeckActionsService);
  const { id } = decks.createDeck({ ...buildDeck(fields), id: undefined });
  const deck = () => decks.query.getEntity(id)!;
  // Joins card data with the stored entry, as the menus expect. The stored fields are spread
  // later, so the entry's own id and details win over those of the card.
  const entry = (zone: DeckZone, index = 0): ZoneEntry => {
    const stored = deck()[zone][index]!;
    return { ...CARDS.find((card) => card.oracle_id === stored.oracle_id), ...stored, zone };
  };
  // Lets the bench settle first, then takes the newest toast, as those of earlier steps may still
  // be showing.
  const toast = async () => {
    await bench.settle(600);
    return bench.overlays.showing('toast').at(-1);
  };
  return {
    ...bench,
    actions,
    decks,
    deck,
    entry,
    toast,
    /** Such as "main: 2 bolt, 1 shock". */
    zones() {
      const list = (entries: DeckCard[]) =>
        entries.map((one) => `${one.quantity} ${one.id}`).join(', ');
      // Empty zones are left out, so comparing the whole string also shows that no card ended up
      // elsewhere.
      const filled = ALL_ZONES.filter((zone) => deck()[zone].length);
      return filled.map((zone) => `${zone}: ${list(deck()[zone])}`).join('; ');
    },
    // Labels are chosen in turn, one for each menu that opens, such as 'Edit / add tags' and then
    // "Add to 'Burn'". Without labels the menu stays open for the test to read.
    async onCard(zone: DeckZone, index: number, ...labels: string[]) {
      await actions.showCardMenu(deck(), entry(zone, index));
      for (const label of labels) await bench.choose(label);
    },
    async undo() {
      await (await toast())?.press('Undo');
      await bench.settle();
    },
  };
}

describe('DeckActionsService', () => {
  it("offers only what is harmless on another user's deck", async () => {
    const { actions, menu } = await start();
    const lurrus = buildEntry('Lurrus');
    // The card is both in main and in command, where a deck of one's own would offer steps such as
    // removing it. The caller's own button must still appear.
    const theirs = buildDeck({
      sourceId: 'other',
      format: 'commander',
      main: [lurrus],
      command: [lurrus],
    });
    const buttons = [{ text: 'Own' }];
    await actions.showCardMenu(theirs, { ...lurrus, zone: 'main' }, { buttons });
    expect((await menu()).labels).toEqual(['Own', 'Add synergy', 'Cancel']);
    await actions.showActionsMenu(theirs, { buttons });
    expect((await menu()).labels).toEqual([
      'Settings & display',
      'Own',
      'Download',
      'Save to my decks',
      'Buy Deck',
      'Simulate & test',
      'Cancel',
    ]);
  });

  it('undoes any step exactly, and keeps an edit of another entry made in between', async () => {
    const t = await start();
    // Only these labels count as steps. Other buttons in the menu, such as those for tags or
    // synergies, are filtered out below.
    const steps = [
      'Remove',
      'Move to Ideas',
      'Move to Side',
      'Move to Main',
      'Use as Companion',
      'Use as Commander',
      'Use as featured card',
      'Change version/printing',
      'Remove from Deck',
      'Remove as Companion',
      'Remove as commander',
      'Remove as companion',
    ];
    // Uniqueness goes by card and ref together, so a refId occurs once in a zone, while the same
    // card may occur there up to three times. Different zones may share a refId.
    const zone = fc
      .uniqueArray(
        fc.record({
          card: fc.constantFrom(...CARDS),
          quantity: fc.integer({ min: 1, max: 4 }),
          finish: fc.constantFrom('foil' as const, undefined),
          ref: fc.nat(2),
        }),
        { minLength: 1, maxLength: 4, selector: ({ card, ref }) => `${card.id}${ref}` },
      )
      .map((drawn) =>
        drawn.map(({ card, quantity, finish, ref }) =>
          buildEntry(card.name, quantity, {
            refId: `${card.id}${ref}`,
            ...(finish && { details: { finish, notes: 'mine' } }),
          }),
        ),
      );
    const courses = fc.record({
      main: zone,
      sb: zone,
      maybe: zone,
      format: fc.constantFrom('modern', 'commander'),
      leads: fc.boolean(),
      from: fc.constantFrom('main', 'sb', 'maybe'),
      pick: fc.nat(),
    });
    // Counts the runs that really changed the deck, so the test cannot pass by skipping nearly all
    // of them.
    let undone = 0;
    for (const { from, pick, leads, ...fields } of await fc.sample(courses, { numRuns: 150 })) {
      const bystander = buildEntry('Bystander', 1);
      // The commander is a single copy of the first entry in the chosen zone and shares its refId,
      // so steps must cope with one id in two zones.
      const command = leads ? [{ ...fields[from][0]!, quantity: 1 }] : [];
      // The same stored deck is overwritten for each run, which also clears the featured card of
      // the run before.
      t.decks.updateDeck({
        id: t.deck().id,
        ...fields,
        [from]: [...fields[from], bystander],
        command,
        featuredCard: null,
      });
      const before = t.deck();
      // The remainder is taken of the drawn entries alone, so the bystander at the end is never
      // picked: with 3 entries and a pick of 7, the index is 1.
      await t.onCard(from, pick % fields[from].length);
      const offered = (await t.menu()).labels.filter((label) => steps.includes(label));
      const step = offered[pick % offered.length]!;
      await t.choose(step);
      // The store keeps the same object if a step changes nothing, and then there is nothing to
      // undo.
      if (t.deck() === before) continue;

      const after = t.deck();
      for (const name of ALL_ZONES) {
        // Two entries with one refId in the same zone could not be told apart, so no step may
        // leave such a pair.
        expect(new Set(after[name].map(({ refId }) => refId)).size, step).toBe(after[name].length);
      }
      // The command zone is not counted, since a commander's card can be in main as well and would
      // count twice.
      const total = (deck: Deck) => countZone([...deck.main, ...deck.sb, ...deck.maybe]);
      if (step.startsWith('Move')) expect(total(after)).toBe(total(before));
      // An undo that put the whole old deck back would reset this quantity from 3 to 1.
      t.decks.updateDeckCardQuantity(before.id, from, bystander, 3);
      await t.undo();
      undone++;
      expect(t.deck(), step).toEqual({
        ...before,
        [from]: [...fields[from], { ...bystander, quantity: 3 }],
      });
    }
    expect(undone).toBeGreaterThan(75);
  }, 30_000);

  it('undoes quantities as differences', async () => {
    const t = await start({ format: 'commander', main: [buildEntry('Mountain', 32)] });
    await t.onCard('main', 0, 'Use as Commander');
    // Of 32 copies one stays in main, so the step took away 31.
    expect(t.zones()).toBe('main: 1 mountain; command: 1 mountain');
    t.decks.updateDeckCardQuantityDifference(t.deck().id, 'main', t.entry('main'), 2);
    await t.undo();
    // Main held 1 + 2 = 3 when Undo was pressed, and giving back 31 makes 34. Restoring the old
    // number would make 32 and lose the two added since.
    expect([t.zones(), t.deck().featuredCard]).toEqual(['main: 34 mountain', undefined]);
  });

  it('keeps both copies of a commander under one refId, and changes the printing of both', async () => {
    const t = await start({
      format: 'commander',
      maybe: [buildEntry('Bolt')],
      main: [buildEntry('Shock', 1, { refId: 'held' })],
    });
    // Shock is in main already under the refId 'held', which its copy in the command zone has to
    // take over.
    t.actions.addCommander(t.deck().id, CARDS[1] as Card);
    await t.onCard('maybe', 0, 'Use as Commander');
    const refsOf = (entries: DeckCard[]) => entries.map(({ refId }) => refId);
    expect(refsOf(t.deck().command)).toEqual(refsOf(t.deck().main));
    // Index 1 is Bolt, the second commander. Its copy in main must change too, while the idea in
    // maybe keeps its printing.
    await t.onCard('command', 1, 'Change version/printing');
    expect(t.zones()).toBe('main: 1 shock, 1 reprint; command: 1 shock, 1 reprint; maybe: 1 bolt');
    expect((await t.toast())?.message).toBe('Version changed to: Second Set');
  });

  it('features the other commander when the featured one goes', async () => {
    const both = [buildEntry('Bolt'), buildEntry('Shock')];
    const t = await start({
      format: 'commander',
      main: both,
      command: both,
      featuredCard: both[0],
    });
    // Bolt is featured and is also a commander, so removing it from main takes away its command
    // copy, and Shock becomes the featured card.
    await t.onCard('main', 0, 'Remove');
    expect([t.zones(), t.deck().featuredCard?.id]).toEqual([
      'main: 1 shock; command: 1 shock',
      'shock',
    ]);
  });

  it('keeps the place of a renamed group', async () => {
    const tagged = (name: string, tag: string) => buildEntry(name, 1, { details: { tags: [tag] } });
    const details = { tags: ['ramp', 'draw', 'other'], tagsEnabled: { draw: false } };
    const t = await start({ main: [tagged('Bolt', 'draw'), tagged('Bear', 'ramp')], details });
    // The names are given as displayed, but the stored tags are in lower case. The new tag stays
    // at index 1, and the switched-off state moves to the new key.
    TestBed.inject(TagEdits).rename(t.deck().id, 'Draw', 'Cards');
    expect(t.deck().details).toMatchObject({
      tags: ['ramp', 'cards', 'other'],
      tagsEnabled: { cards: false },
    });
  });

  it('removes an idea, and not the commander that is the same card', async () => {
    const both = [buildEntry('Bolt')];
    // One refId is in all three zones, so only the zone tells which entry is meant.
    const t = await start({ format: 'commander', main: both, command: both, maybe: both });
    await t.onCard('maybe', 0, 'Remove');
    expect(t.zones()).toBe('main: 1 bolt; command: 1 bolt');
  });

  it('moves the chosen entry, joins copies that are moved one by one, and keeps to the limit', async () => {
    const twin = buildEntry('Bolt', 4, { refId: 'twin' });
    const t = await start({ main: [buildEntry('Bolt', 1), twin] });
    // Reads the entry anew for each move, because its quantity falls with every copy.
    const move = (index: number) =>
      t.actions.moveCard(null, t.deck(), 'main', 'sb', t.entry('main', index), 1, 'main');
    const remains: number[] = [];
    for (let copy = 0; copy < 4; copy++) remains.push((await move(1)).remain);
    expect(remains).toEqual([3, 2, 1, 0]);
    // The side already holds four copies, so a fifth is refused and the other entry stays in main.
    expect(await move(0)).toMatchObject({ added: 0 });
    expect([t.zones(), t.deck().main[0]?.refId]).toEqual(['main: 1 bolt; sb: 4 bolt', 'ref-bolt']);
  });

  it('tags one entry without taking over the details of another printing', async () => {
    const details = { finish: 'foil' as const, notes: 'signed', tags: ['burn'] };
    // Both are printings of the same card, but the finish and the notes belong to the first one
    // alone. The second must gain the tag and nothing else.
    const t = await start({
      main: [buildEntry('Bolt', 1, { details }), buildEntry('Bolt', 1, { id: 'reprint' })],
    });
    await t.onCard('main', 1, 'Edit / add tags', "Add to 'Burn'");
    expect(t.deck().main.map((entry) => entry.details)).toEqual([details, { tags: ['burn'] }]);
    expect((await t.menu()).labels[0]).toBe("Remove from 'Burn'");
  });

  it('asks again for an invalid tag, and undoes a renaming without losing a later tag', async () => {
    const t = await start({ main: [buildEntry('Bolt', 1, { details: { tags: ['ramp'] } })] });
    await t.actions.showGroupTagsMenu(t.deck(), [t.entry('main')], { tag: 'Ramp' });
    await t.choose("Rename tag 'Ramp'");
    // The empty name and 'Other ' are refused, the latter despite its trailing space, and the
    // alert asks again each time. The third name is accepted.
    for (const value of ['', 'Other ', 'Mana Ramp'])
      await (await t.overlays.top('alert')).press('Submit', { value });
    await t.settle();
    expect(t.deck().main[0]?.details?.tags).toEqual(['Mana Ramp']);
    t.decks.updateDeckCardDetails(t.deck().id, 'main', t.entry('main'), {
      tags: ['Mana Ramp', 'draw'],
    });
    await t.undo();
    // Undo takes out 'Mana Ramp' and puts 'ramp' back at the end, so 'draw', added after the
    // renaming, stays.
    expect(t.deck().main[0]?.details?.tags).toEqual(['draw', 'ramp']);
  });

  it('removes a group with its companion, but not its commander', async () => {
    const [bolt, lurrus] = [buildEntry('Bolt'), buildEntry('Lurrus')];
    const t = await start({
      format: 'commander',
      main: [bolt, buildEntry('Shock')],
      sb: [lurrus],
      command: [bolt, lurrus],
    });
    // Bolt is in main and command, Lurrus in side and command. Removing the group takes Shock and
    // both copies of Lurrus, but leaves both of Bolt.
    await t.actions.showGroupActionsMenu(
      t.deck(),
      [t.entry('main'), t.entry('main', 1), t.entry('sb')],
      { group: 'Creatures' },
    );
    await t.choose('Remove all');
    expect(t.zones()).toBe('main: 1 bolt; command: 1 bolt');
  });

  it('buys neither ideas nor the second copy of a commander', async () => {
    const bolt = buildEntry('Bolt');
    const t = await start({
      format: 'commander',
      main: [bolt],
      command: [bolt],
      maybe: [buildEntry('Shock')],
    });
    // The spy keeps the purchase menu from opening and records the list of cards it was given.
    const buy = vi
      .spyOn(TestBed.inject(CardActionsService), 'showBulkPurchaseMenu')
      .mockResolvedValue();
    await t.actions.showActionsMenu(t.deck(), { population$: of(CARDS) });
    await t.choose('Buy Deck');
    // The match also checks the length of the array, so a second Bolt or the Shock from maybe
    // would fail it.
    expect(buy.mock.calls[0]?.[0]).toMatchObject([{ name: 'Bolt', zone: 'main' }]);
  });

  it('archives a deck with unsaved edits only when told to save them, and can take that back', async () => {
    const t = await start();
    t.decks.updateDeck({ id: t.deck().id, name: 'Edited' });
    // Both answers go to the same deck in turn. After Cancel it is untagged and still has its
    // unsaved edit; after Yes it is tagged and saved.
    for (const [answer, tags] of [
      ['Cancel', []],
      ['Yes', ['archived']],
    ] as const) {
      await t.actions.showActionsMenu(t.deck());
      await t.choose('Archive');
      await (await t.overlays.top('alert')).press(answer);
      await t.settle();
      expect([t.deck().tags, t.decks.isDirty(t.deck().id)]).toEqual([tags, answer === 'Cancel']);
    }
    await t.undo();
    expect([t.deck().tags, (await t.toast())?.message]).toEqual([
      [],
      "'Edited' restored from archive",
    ]);
  });

  it('does not simulate a deck whose seventh card is its commander', async () => {
    const bolt = buildEntry('Bolt');
    // Main holds 1 + 6 = 7 cards, but one of them is the commander and does not count, which
    // leaves 6.
    const t = await start({
      format: 'commander',
      main: [bolt, buildEntry('Mountain', 6)],
      command: [bolt],
    });
    await t.actions.simulateDeck(t.deck());
    expect((await t.toast())?.message).toContain('Not enough cards');
  });
});
