/*
 * Builds a table for tests in which the engine, the participants and the page's own services are
 * real, and only accounts, network, navigation and overlays are replaced. `open` makes a page and
 * loads a deck through `TableSession`, and `play` builds on it to put chosen cards into a zone.
 * The helpers share one engine and one store per `setUpTable` call. Waiting is done with `pass`,
 * so fake timers must be on before a table is opened.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { NEVER, of, throwError } from 'rxjs';
import { CardViewerService } from '#cards/components';
import { CardPopulater, CardSearchClient } from '#cards/core';
import { buildCard, type CardFixture } from '#cards/core/testing';
import { AuthService, TrackingService, UserQuery } from '#core';
import { DecksService, type PopulatedDeck } from '#decks/core';
import { CardPickerService, type CardPickerProps } from '#search/picker';
import { ShareService } from '#shell/services';
import {
  SharedSimulationService,
  SimulationClient,
  SimulationParticipantsService,
  SimulationService,
  SimulatorService,
  type SimulatorZone,
} from '#simulator/core';
import { tableDeck, tableEntries } from '#simulator/core/testing';
import { HintsService } from '#ui';
import { FakeOverlays } from '#ui/testing';
import { TableSession } from '../session/table-session';
import { TABLE_PROVIDERS } from '../table-providers';

/**
 * Status 0 is how Angular reports a request that got no response. `TableOpener` takes such an
 * error for a failed load, not for a deck that doesn't exist.
 */
const OFFLINE = new HttpErrorResponse({ status: 0 });

/** Lets time pass under fake timers. */
export const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

/** A table page's services over stubs of the outside, and ways to open and play a table. */
export function setUpTable() {
  const overlays = new FakeOverlays();
  const decks = new Map<string, PopulatedDeck>();
  const viewFullImage = vi.fn(() => Promise.resolve(undefined));
  // Answers as a player who picks the first card offered; without a population the selections are
  // undefined.
  const chooseCard = vi.fn(({ population }: CardPickerProps) =>
    Promise.resolve({ selections: population?.slice(0, 1) }),
  );
  // An empty object satisfies injection, but calling a method on it throws, so a test that strays
  // into such a service fails at once.
  const stubs: [unknown, object][] = [
    [
      AuthService,
      {
        // Nobody is signed in, so a table opened by invite code ends in a `TableError`.
        getUserId: () => undefined,
        ready: () => undefined,
        isAuthenticated: () => false,
        deauthenticated$: NEVER,
      },
    ],
    [TrackingService, { track: () => undefined }],
    [UserQuery, { selectImageCacheEnabled: () => of(false) }],
    [HintsService, { show: () => Promise.resolve(false) }],
    [NavController, {}],
    [ShareService, {}],
    [SimulationClient, {}],
    [SharedSimulationService, { teardown: () => undefined }],
    [CardPopulater, { populate: () => of([]), get: (id: string) => of(buildCard({ id })) }],
    [
      CardSearchClient,
      { getAllCards: () => of([]), getQueryParser: () => ({ joinTerms: String }) },
    ],
    [CardViewerService, { viewFullImage }],
    [CardPickerService, { chooseCard }],
    [
      DecksService,
      {
        // Looks into the map on each call, so what `open` adds or deletes counts from the next
        // load on.
        loadDeck: (id: string) => (decks.has(id) ? of(decks.get(id)) : throwError(() => OFFLINE)),
        populateDeck$: (deck: PopulatedDeck) => of(deck),
      },
    ],
  ];
  // Has to come before the injections below, as TestBed refuses new providers once it has created
  // its injector.
  TestBed.configureTestingModule({
    providers: [overlays.provider, stubs.map(([provide, useValue]) => ({ provide, useValue }))],
  });
  const simulator = TestBed.inject(SimulatorService);
  const simulations = TestBed.inject(SimulationService);
  const participants = TestBed.inject(SimulationParticipantsService);

  /** Opens a table page; a deck that is given by its id alone can't be loaded. */
  async function open(deck: PopulatedDeck | string) {
    // Opening a deck and then its id alone replays a return while offline: the stored game is
    // resumed and the check for a newer deck finds nothing to compare.
    if (typeof deck === 'string') decks.delete(deck);
    else decks.set(deck.id, deck);
    // Each call creates its own set of page services over the shared root ones, so two calls act
    // like two pages in the stack that compete for the engine. The caller gets the injector and
    // can destroy it to end the page.
    const page = createEnvironmentInjector(TABLE_PROVIDERS, TestBed.inject(EnvironmentInjector));
    // The id must be a UUID, or `TableOpener` rejects the address. Nothing loads yet, because the
    // page is not on screen until `enter`.
    page.get(TableSession).follow({ id: typeof deck === 'string' ? deck : deck.id });
    page.get(TableSession).enter();
    await pass();
    return page;
  }
  // Returns the first match, so cards that a test looks up need distinct names.
  const find = (name: string) => simulator.getAllCards().find((card) => card.name === name)!;
  return {
    ...{ overlays, simulator, simulations, participants, viewFullImage, chooseCard, open, find },
    stored: (id: string) => simulations.query.getEntity(id)!.participants[0]!,
    /** Opens a kept game in which the cards lie in the zone. */
    async play(zone: SimulatorZone, ...cards: CardFixture[]) {
      // The cards start in the sideboard, where they can be moved from a known place instead of
      // depending on what was drawn.
      const deck = tableDeck(20, { sb: tableEntries(cards) });
      const page = await open(deck);
      simulator.keep();
      for (const { name = '' } of cards) simulator.move(find(name), 0, 'sideboard', zone);
      await pass(100);
      // The card is looked up at the time of the gesture, but the zone stays the one given to
      // `play`, even if the card has moved since.
      return { page, deck, gesture: (name: string) => ({ card: find(name), zone }) };
    },
    async choose(...labels: string[]) {
      // Walks through nested menus: each label is pressed on the topmost action sheet, and the
      // wait lets the next one open before it is looked for.
      for (const label of labels) {
        await (await overlays.top('actionSheet')).press(label);
        await pass(250);
      }
    },
    addSeat(id: string) {
      // The new seat reuses the deck now in the engine and has no state, like a player who has not
      // been dealt a hand.
      const seat = { id: crypto.randomUUID(), deck: simulator.getDeck(), state: null };
      simulations.addSimulationParticipant(id, seat);
      return seat.id;
    },
  };
}
