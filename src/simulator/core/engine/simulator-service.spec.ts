/*
 * Tests the simulator through its public service, from the deal to the end of a random game. Most
 * tests start with `play`, which sets up a kept game with a known library order, then act through
 * the service and compare zones, log lines or checksums. Card numbers in the expected texts follow
 * from that order, as the first card has number 0. The last test drops fixed scenarios and checks
 * two invariants after each step of random sequences.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { buildCard, type CardFixture } from '#cards/core/testing';
import { TrackingService } from '#core';
import {
  ALL_ZONES,
  type PopulatedSimulatorCard,
  ROLES,
  type SimulatorCard,
  type SimulatorZone,
} from '../records';
import { calculateChecksum, getReducedDeck } from '../rules';
import { tableDeck, tableEntries } from '../testing';
import { SimulatorInteractionService } from './simulator-interaction-service';
import { SimulatorService } from './simulator-service';

/**
 * The random test at the end tells tokens from dealt cards by this name, so no dealt card there
 * may share it.
 */
const GOBLIN = buildCard({ name: 'Goblin', layout: 'token' });

describe('SimulatorService', () => {
  let simulator: SimulatorService;

  // The service is made anew for each test, so no state carries over, and tracking goes to a stub.
  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: TrackingService, useValue: { track: vi.fn() } }],
    });
    simulator = TestBed.inject(SimulatorService);
  });

  const names = (zone: SimulatorZone) => simulator.current[zone].map(({ name }) => name);
  const top = (zone: SimulatorZone) => simulator.current[zone][0]!;
  // Prefers the full text, which may name hidden cards, to the message that the other players get.
  const lastLine = () => simulator.lastGamelogEntry?.full ?? simulator.lastGamelogEntry?.message;

  /** A kept game with an empty hand, whose library holds these cards in this order. */
  function play(...cards: (CardFixture | string)[]): void {
    const main = tableEntries(
      cards.map((card) => (typeof card === 'string' ? { name: card } : card)),
    );
    simulator.init(tableDeck(0, { main }));
    const { hand, library } = simulator.current;
    // The deal shuffles, but it numbers the cards in deck order beforehand, so sorting by number
    // restores the order of the arguments.
    const all = [...hand, ...library].sort((a, b) => a.simulatorId - b.simulatorId);
    simulator.setState({ ...simulator.current, hand: [], library: all });
    // The keep comes last, so its log line tells of an empty hand, and the tests act on a game
    // that is past its mulligans.
    simulator.keep();
  }

  it('computes checksums as every other device does', () => {
    const state = { id: 'a', version: 3, note: null, life: { total: 20 } };
    // The digest is pinned: a change in how keys, nulls or nested objects are fed into the hash
    // makes devices disagree and fails here.
    expect(calculateChecksum(state)).toBe('f0a400940e64f8a3bff3066a48ee3a85');
  });

  it('deals a commander once, keeps Attractions apart, and gives the first mulligan free', () => {
    const { main } = tableDeck(30);
    const extras = tableEntries([{ name: 'Stand', type_line: 'Artifact — Attraction' }, GOBLIN]);
    simulator.init(
      tableDeck(0, { format: 'commander', main: [...main, ...extras], command: [main[0]!] }),
    );
    // The 30 main cards lose the commander's twin and a hand of 7, which leaves 22. The Attraction
    // lies in its own zone, and the token entry isn't dealt.
    expect([simulator.count('library'), names('command'), names('other')]).toEqual([
      22,
      ['Card 0'],
      ['Stand'],
    ]);
    expect([simulator.life, simulator.getAllZoneNames().at(-1)]).toEqual([40, 'command']);
    // Numbers 0 to 31 are taken by 30 main cards, one commander and one Attraction. The removed
    // twin's number isn't given out again.
    expect(simulator.getNextSimulatorId()).toBe(32);
    // Reducing a deck that is already reduced must change nothing.
    expect(getReducedDeck(simulator.getDeck())).toEqual(simulator.getDeck());

    simulator.mulligan();
    expect([simulator.getMulliganAction(), simulator.canKeep()]).toEqual(['Keep free hand?', true]);
    // The second mulligan is the first that costs a card, so 7 cards in hand are one too many
    // until one goes to the bottom.
    simulator.mulligan();
    expect([simulator.getMulliganAction(), simulator.canKeep()]).toEqual(['Put 1 back', false]);
    simulator.move(top('hand'), 0, 'hand', 'library', { target: 'bottom' });
    simulator.keep();
    expect([lastLine(), simulator.view]).toEqual(['Kept (6) cards', 'battlefield']);
    expect(TestBed.inject(SimulatorInteractionService).canUndo(simulator)).toBe(false);

    // Without a commander the command zone is no longer listed, so the sideboard comes last.
    simulator.setDeck(tableDeck());
    expect(simulator.getAllZoneNames().at(-1)).toBe('sideboard');
  });

  it('merges steps of one group, keeps twenty states, and redoes only within a deal', () => {
    play('A', 'B');
    const { depth } = simulator;
    for (const life of [19, 18, 17]) simulator.updateLifeTotal(life);
    // Three life changes in a row make one undo step and one log line, so the line before the last
    // is still the keep.
    expect([simulator.depth, simulator.gamelog(2)[0]?.operation]).toEqual([depth + 1, 'keep_hand']);
    for (let step = 0; step < 25; step++) simulator.setNote(top('library'), `${step}`);
    // There are more notes than the stack holds, so the oldest states must have been dropped.
    expect(simulator.depth).toBe(20);

    simulator.undo();
    // Setting the same state again keeps the redo. A state with another `id` counts as another
    // deal, and `redo` then leaves it alone.
    simulator.setState(simulator.current);
    expect(simulator.redoDepth).toBe(1);
    simulator.setState({ ...simulator.current, id: 'another deal' });
    simulator.redo();
    expect(simulator.current.id).toBe('another deal');
  });

  it('follows the cards that the player is looking at', () => {
    play('A', 'B', 'C', 'D', 'E', 'F', 'G', 'H');
    simulator.setLibraryVisibleCount(5);
    simulator.moveX('library', 'graveyard', 3);
    // Milling 3 of the 5 visible cards leaves D and E in sight. Each milled card lands on top of
    // the one before, hence the reversed order.
    expect([simulator.getLibraryVisibleCount(), names('graveyard')]).toEqual([2, ['C', 'B', 'A']]);
    expect(lastLine()).toBe("Milled 3 cards - 'A', 'B', 'C'.");
    simulator.draw();
    expect(lastLine()).toBe('Moved D (3) from library to hand.');

    // After the draw only E is in sight. E and F both go to the bottom, but E alone stays visible,
    // because the player had seen it and not F.
    simulator.moveX('library', 'library', 2, { source: 'top', target: 'bottom' });
    const visible = simulator.current.library.filter((card) => simulator.isCardVisible(card));
    expect(visible.map(({ name }) => name)).toEqual(['E']);
    simulator.draw();
    // G, number 6, is now on top and was never looked at, so even the full text leaves out its
    // name.
    expect(lastLine()).toBe('Moved card (6) from library to hand.');
  });

  it('tells the other players nothing of a card that they cannot see', () => {
    play('Secret', 'B', 'C', 'D', 'E', 'F', 'G', 'H');
    const secret = top('library');
    simulator.moveX('library', 'hand', 2);
    simulator.moveToPosition(secret, 0, 'hand', 'hand', 2);
    simulator.setNote(secret, 'x');
    // Secret goes back on top so that the manifest after it takes this very card.
    simulator.move(secret, 0, 'hand', 'library', { target: 'top' });
    simulator.manifest(1);
    simulator.rotate(secret);
    simulator.setController(secret, { controllerId: 'b', ownerId: 'a' });
    simulator.resetController(secret, 'hand');
    simulator.morph(secret);
    simulator.turnFaceDown(secret, true);
    const lines = simulator.gamelog();
    // The last line is taken out of `lines`, because it is the one that may name the card to all
    // players.
    const [opened] = lines.splice(-1);
    expect(lines.map(({ message }) => message).filter((line) => line.includes('Secret'))).toEqual(
      [],
    );
    // The full texts must name the card many times; otherwise the empty list above would prove
    // nothing.
    expect(lines.filter(({ full }) => full?.includes('Secret')).length).toBeGreaterThan(8);
    expect(opened?.message).toBe('Turned Secret face-down.');

    simulator.move(secret, 0, 'battlefield', 'hand');
    // The card lay open on the battlefield, so its move back to the hand is public.
    expect(simulator.lastGamelogEntry?.message).toMatch(/^Moved Secret \(0\) from/);
    simulator.turnFaceDown(top('library'), true);
    // `lastLine` reads the full text first, so an unseen library card isn't named to its own
    // player either.
    expect(lastLine()).toBe('Turned a card face-down.');
  });

  it('takes back with one undo what was done in one step', () => {
    const rift = { name: 'Rift', oracle_text: 'Suspend 1—{R}' };
    play('A', 'B', 'C', rift);
    simulator.moveX('library', 'battlefield', 2);
    simulator.move(simulator.current.library[1]!, 0, 'library', 'exile');
    // With a single counter left, Rift is cast by the upkeep that the phase steps at the end pass
    // through.
    simulator.setCounters(top('exile'), 1);
    const [first, second] = simulator.current.battlefield as [SimulatorCard, SimulatorCard];
    const lend = () => simulator.setController(first, { controllerId: 'b', ownerId: 'a' });
    const steps: (() => unknown)[] = [
      lend,
      () => simulator.resetController(first),
      () => simulator.morph(top('library')),
      () => simulator.meld([first, second], simulator.addTokens(GOBLIN, { group: 'meld' })[0]),
      () => simulator.playNextPhase(),
      () => simulator.playNextPhase(),
    ];
    for (const [at, step] of steps.entries()) {
      // Lending comes before the first checksum, so that only the return is measured.
      if (at === 1) lend();
      // The operation and the log are blanked, so the comparison covers the table and not the
      // record of how it came about.
      const before = calculateChecksum({ ...simulator.current, operation: '', gamelog: [] });
      step();
      const after = calculateChecksum({ ...simulator.current, operation: '', gamelog: [] });
      expect(after).not.toBe(before);
      simulator.undo();
      expect(calculateChecksum({ ...simulator.current, operation: '', gamelog: [] })).toBe(before);
      // Each step is done again after its undo, because the later ones build on it.
      simulator.redo();
    }
    expect([names('stack'), simulator.phase]).toEqual([['Rift'], 'draw']);
  });

  it('opens the command zone for an emblem, which takes counters and notes', () => {
    play('A', 'B');
    const [emblem] = simulator.addTokens(GOBLIN, { zone: 'command' });
    // This deck has no commander, so the zone has a configuration only while something lies in it.
    // Moving the emblem away closes it again.
    expect(simulator.getZoneConfig('command')).toBeDefined();
    simulator.addCounters(emblem!, 2);
    expect(simulator.getCard(emblem!)?.counters).toBe(2);
    simulator.move(emblem!, 0, 'command', 'exile');
    expect(simulator.getZoneConfig('command')).toBeUndefined();
  });

  it('deals 250 copies of an entry at most, and shows a state in which a zone is null', () => {
    simulator.init(tableDeck(0, { main: tableEntries([{ name: 'A', quantity: 1e6 }]) }));
    // Of a million copies 250 are dealt, and 7 of those are in the hand.
    expect(simulator.count('library')).toBe(243);
    simulator.setState({ ...simulator.current, hand: null!, gamelog: null! });
    expect([simulator.zone('hand'), simulator.isResolvingMulligans()]).toEqual([[], true]);
  });

  it('counts drop positions within a row', () => {
    play('A', 'B', 'C', 'D');
    for (const role of ['interactive', 'mana', 'interactive', 'mana'] as const) {
      simulator.move(top('library'), 0, 'library', 'battlefield', { role });
    }
    // The battlefield is A, B, C, D with B and D in the mana row. Place 0 of that row is B's index
    // 1, place 1 is D's index 3, and place 2 lies behind the last card, at 4.
    expect(
      [0, 1, 2].map((at) => simulator.indexOfAdjustedForRole('battlefield', 'mana', at)),
    ).toEqual([1, 3, 4]);
    simulator.moveToPosition(top('battlefield'), 0, 'battlefield', 'battlefield', 1, {
      role: 'mana',
    });
    // Place 1 of the mana row lies before D. A is taken from the front and put there, so the row
    // reads B, A, D.
    expect(names('battlefield')).toEqual(['B', 'C', 'A', 'D']);
  });

  it('taps a tapland when it arrives, but not when it is sorted', () => {
    play({ name: 'Gate', type_line: 'Land', oracle_text: 'This land enters tapped.' });
    simulator.move(top('library'), 0, 'library', 'battlefield', { role: 'mana' });
    expect(top('battlefield').rotated).toBe(true);
    simulator.rotationReset();
    // The move stays within the battlefield, so the card changes its row but doesn't enter again,
    // and it must stay untapped.
    simulator.moveToPosition(top('battlefield'), 0, 'battlefield', 'battlefield', 0, {
      role: 'reference',
    });
    expect(top('battlefield')).toMatchObject({ rotated: false, role: 'reference' });
  });

  it('lends a token and takes it back, and lets it cease in the graveyard', () => {
    play('A');
    const [token] = simulator.addTokens(GOBLIN, { role: 'interactive' });
    simulator.setController(token!, { controllerId: 'ben', ownerId: 'ann' });
    // Card A has number 0 and the lent token keeps 1, so the next token gets 2. Reusing 1 would
    // clash when the loan ends.
    expect(simulator.addTokens(GOBLIN)[0]?.simulatorId).toBe(2);
    simulator.resetController(token!);
    expect(simulator.zone('battlefield').at(-1)).toMatchObject({
      id: GOBLIN.id,
      simulatorId: 1,
      ownerId: null,
    });
    simulator.moveAll('battlefield', 'graveyard');
    // Tokens don't exist in the graveyard, so they vanish instead of moving.
    expect([names('battlefield'), names('graveyard')]).toEqual([[], []]);

    const [emblem] = simulator.addTokens(GOBLIN, { zone: 'command', role: 'reference' });
    simulator.setController(emblem!, { controllerId: 'ben', ownerId: 'ann' });
    // No zone is passed, yet the emblem must return to the command zone it was lent from.
    simulator.resetController(emblem!);
    expect(names('command')).toEqual(['Goblin']);
  });

  it('cascades past lands and dear spells, unless the board changed while it asked', async () => {
    const library = [
      { name: 'Land', type_line: 'Land' },
      { name: 'Dear', cmc: 5 },
      { name: 'Cheap', cmc: 2 },
      'Next',
    ];
    play(...library);
    // With a limit of 3 the land and the spell of cost 5 are passed over, and Cheap, at 2, is
    // cast. The two passed cards go below Next, which leaves 3 in the library.
    await simulator.cascadeCards(3, { cast: () => true });
    expect([names('stack'), names('library')[0], simulator.count('library')]).toEqual([
      ['Cheap'],
      'Next',
      3,
    ]);

    play(...library);
    // The callback starts a new game before it agrees to cast. The cascade must then give up and
    // leave the new library untouched.
    await simulator.cascadeCards(3, { cast: () => (play(...library), true) });
    expect(names('library')).toEqual(['Land', 'Dear', 'Cheap', 'Next']);
  });

  it('casts a suspended card when its last counter goes', () => {
    play({ name: 'Rift', oracle_text: 'Suspend 2—{R}' });
    simulator.move(top('library'), 0, 'library', 'exile');
    simulator.setCounters(top('exile'), 2);
    simulator.upkeep();
    expect(top('exile').counters).toBe(1);
    simulator.upkeep();
    expect(names('stack')).toEqual(['Rift']);
  });

  it('filters the library by words of name and text until it is shuffled', () => {
    play({ name: 'Shock', oracle_text: 'Deal damage.' }, 'Shocker');
    simulator.setLibraryFilter('DAMAGE sho');
    // Case doesn't matter and both words must occur, in the name or the text. Shocker has `sho`
    // but no `damage`. The method is passed bare, so it must work without its `this`.
    expect(simulator.current.library.map(simulator.matchesLibraryFilter)).toEqual([true, false]);
    simulator.shuffle('library');
    expect(simulator.isLibraryVisible()).toBe(false);
  });

  it('gives a new object for the tapped card alone', () => {
    play('A', 'B', 'C');
    simulator.moveX('library', 'battlefield', 2);
    const shown: PopulatedSimulatorCard[][] = [];
    const library = vi.fn();
    simulator.zone$('battlefield').subscribe((cards) => shown.push(cards));
    simulator.zone$('library').subscribe(library);
    simulator.rotate(top('battlefield'));
    // The first list comes on subscribing, the second after the tap. Only the tapped card may be a
    // new object.
    expect(shown[1]?.map((card, at) => card === shown[0]?.[at])).toEqual([false, true]);
    // The library's one call is the one on subscribing; a tap elsewhere must not emit it again.
    expect(library).toHaveBeenCalledTimes(1);
  });

  it('keeps every dealt card in exactly one zone, under a number of its own', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const zone = fc.constantFrom(...ALL_ZONES);
    const step = fc.record({
      operation: fc.nat(15),
      from: zone,
      to: zone,
      n: fc.nat(12),
      target: fc.constantFrom(undefined, 'top' as const, 'bottom' as const),
      role: fc.constantFrom(undefined, ...Object.values(ROLES)),
    });
    await fc.assert(
      fc.property(fc.array(step, { maxLength: 60, size: 'max' }), async (steps) => {
        simulator.init(tableDeck(20));
        for (const { operation, from, to, n, target, role } of steps) {
          const all = ALL_ZONES.flatMap((name) => simulator.current[name]);
          // At least the 20 dealt cards are in play, so the remainder is never taken by zero.
          const card = all[(n * 7) % all.length]!;
          const home = ALL_ZONES.find((name) => simulator.isCardInZone(card, name))!;
          // The second entry passes a random source zone, in which the card often doesn't lie. The
          // bare methods at the end are called as members of this array, so they must be bound to
          // the service.
          await [
            () => simulator.move(card, 0, home, to, { target, role }),
            () => simulator.move(card, 0, from, to),
            () => simulator.moveToPosition(card, 0, home, to, n, { role }),
            () => simulator.moveX(from, to, n, { source: 'top', target, random: n > 6 }),
            () => simulator.addTokens(GOBLIN, { quantity: n % 3, zone: to }),
            () => simulator.setController(card, { controllerId: 'b', ownerId: 'a' }),
            () => simulator.resetController(card, to),
            () => simulator.cascadeCards(n, { cast: () => n % 2 === 0 }),
            () => simulator.manifest(n),
            () => simulator.morph(card),
            () => simulator.drawCards(n),
            simulator.shuffleGraveyardIntoLibrary,
            simulator.discardRandom,
            simulator.mulligan,
            simulator.undo,
            simulator.redo,
          ][operation]!();
          const cards = ALL_ZONES.flatMap((name) => simulator.current[name]);
          // A card in two zones, or a number given out twice, makes the set smaller than the list.
          expect(new Set(cards.map(({ simulatorId }) => simulatorId)).size).toBe(cards.length);
          // Tokens may come and go, but the 20 dealt cards must neither vanish nor double.
          expect(cards.filter(({ name }) => name !== 'Goblin')).toHaveLength(20);
        }
      }),
      { numRuns: 50 },
    );
    vi.restoreAllMocks();
  });
});
