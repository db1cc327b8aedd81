/*
 * Holds the page's state as signals that follow from the routed archetype. Its first sample deck
 * is populated, and groups, sideboard, colours, statistics and ownership are derived from the
 * result, while the teasers also need the top archetypes of the shown format. `deckCardsList`
 * joins deck, sideboard and top cards in one order for stepping. A failure of the archetype or its
 * deck surfaces through `hasFailed`, and `retry` starts the loads again.
 */
import { computed, inject, Injectable, resource } from '@angular/core';
import { rxResource, toObservable } from '@angular/core/rxjs-interop';
import { debounceTime } from 'rxjs';
import { type CardLike, CardValuationService } from '#cards/core';
import { NeedsService } from '#collection/core';
import {
  countEntries,
  DecksService,
  getCombinedZones,
  getDeckColors,
  isCommanderDeck,
  PLAYED_ZONES,
} from '#decks/core';
import { MetagameService } from '#metagame/core';
import { Time } from '#util';
import { joinedCards } from '#metagame/components';
import { loaded } from '#ui';
import { dominantCards } from '../shared/dominant-cards';
import { followOwnership } from '../shared/ownership';
import { routedArchetype } from '../shared/routed-archetype';
import { ShownFormat } from '../shared/shown-format';
import { deckGroups, teaserCards, topCardGroups } from './archetype-groups';

const MAX_AGE_MS = 12 * Time.HOUR;
const COUNTING_PAUSE_MS = 2000;

/** The archetype of the route, and all that its page derives from it. */
@Injectable()
export class ArchetypeView {
  private readonly decks = inject(DecksService);
  private readonly metagame = inject(MetagameService);
  private readonly needs = inject(NeedsService);
  private readonly valuation = inject(CardValuationService);

  private readonly source = routedArchetype();
  readonly archetype = this.source.value;

  /** The sample deck as the archetype gave it. Menus get this one, since `deck` may lack cards. */
  readonly sampleDeck = computed(() => this.archetype()?.decks?.[0]);

  /**
   * As long as there is no sample deck the params are undefined, and `rxResource` then makes no
   * request.
   */
  private readonly population = rxResource({
    params: this.sampleDeck,
    // Both ages come from the same constant, the second divided by 1000, so a change of the
    // constant keeps them in step.
    stream: ({ params: deck }) =>
      this.decks.populateDeck$(deck, {
        maxAgeMillis: MAX_AGE_MS,
        deckCacheTTL: MAX_AGE_MS / 1000,
        allowPartial: true,
      }),
  });
  private readonly populated = loaded(this.population);
  readonly deck = this.populated.value;
  readonly hasFailed = computed(() => this.source.hasFailed() || this.populated.hasFailed());
  /**
   * Both decks are counted over the same zones, or the comparison would mean nothing: a count of
   * 58 against 60 in the sample is lacking, equal counts are not.
   */
  readonly lacksCards = computed(() => {
    const zones = PLAYED_ZONES;
    return countEntries(this.deck(), { zones }) < countEntries(this.sampleDeck(), { zones });
  });

  readonly deckCards = computed(() =>
    getCombinedZones(this.deck(), { zones: PLAYED_ZONES }).filter(({ quantity }) => quantity > 0),
  );
  readonly deckGroups = computed(() => {
    const deck = this.deck();
    return deck ? deckGroups(deck) : [];
  });
  /**
   * A commander deck yields an empty list, which also keeps its `sb` entries out of
   * `deckCardsList`.
   */
  readonly sideboard = computed(() =>
    isCommanderDeck(this.deck()) ? [] : (this.deck()?.sb ?? []),
  );
  readonly colors = computed(() => getDeckColors(this.deck()).map(({ code }) => code));
  readonly stats = loaded(
    resource({
      params: this.deckCards,
      loader: ({ params: cards }) => this.valuation.getStats(cards, { summary: true }),
    }),
  ).value;

  private readonly format = new ShownFormat();
  private readonly field = loaded(
    rxResource({
      params: this.format.value,
      stream: ({ params: format }) => this.metagame.loadTopArchetypes(format),
    }),
  );
  /** Cards that are the archetype's own, and cards that the whole selected format plays. */
  readonly teasers = computed(() => {
    // Until the field is loaded nothing tells common cards from the archetype's own, so there are
    // no teasers at all rather than wrongly sorted ones.
    const field = this.field.value();
    if (!field) return [];
    const dominators = dominantCards(field, 'oracle_id');
    // `has` is compared with `isCommon`, so a card can land in only one of the two lists.
    const cardsOf = (isCommon: boolean) =>
      teaserCards(
        this.archetype()?.cards?.filter((card) => dominators.has(card.oracle_id) === isCommon) ??
          [],
        this.deck()?.main ?? [],
      );
    return [
      { title: 'Key Cards', cards: cardsOf(false) },
      { title: 'Common Cards', cards: cardsOf(true) },
    ].filter(({ cards }) => cards.length);
  });

  readonly topCards = joinedCards(() => this.archetype()?.cards, {
    conditions: { games: 'paper', promo: false },
  });
  readonly topCardGroups = computed(() => topCardGroups(this.topCards.value() ?? []));

  /** The cards that the keyboard steps through. */
  readonly deckCardsList = computed((): CardLike[] => [
    ...this.deckGroups().flatMap(({ cards }) => cards),
    ...this.sideboard(),
    ...this.topCardGroups().flatMap(({ cards }) => cards),
  ]);

  private readonly deck$ = toObservable(this.deck);
  /**
   * Owned and needed cards are counted once the deck has stayed the same for two seconds. The
   * lookup for the deck's own entries below takes `deck$` without that pause.
   */
  private readonly settledDeck$ = this.deck$.pipe(debounceTime(COUNTING_PAUSE_MS));
  readonly ownership = followOwnership(
    this.needs.calculateOwnedCards$(this.settledDeck$),
    this.needs.getOwnedDeckCardsFrom$(this.deck$, { zones: PLAYED_ZONES }),
    this.needs.calculateNeededCards$(this.settledDeck$),
  );

  /** Loads again whatever has failed or is incomplete. */
  retry(): void {
    // A deck with gaps can arrive without an error, so the reload goes by the count and not by a
    // failure.
    if (this.lacksCards()) this.population.reload();
    for (const load of [this.source, this.format, this.field, this.topCards]) load.retry();
  }
}
