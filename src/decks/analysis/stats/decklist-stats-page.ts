/*
 * Assembles the statistics page of the routed deck and decides which of its segments the user may
 * open. One `FollowedDeck` supplies the deck to the page and to `DeckScores`; the card lists,
 * title and permissions are signals computed from it and from the access service. The segment
 * shown is managed through the query parameters of the route. Opening a synergy rating navigates
 * within the outlet and takes along an address that leads back to the same segment.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, effect, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { map } from 'rxjs';
import { detailsRoute, SynergyQueryService } from '#cards/components';
import type { CardSynergy } from '#cards/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { getDeckName, getNonTokenCards } from '#decks/core';
import { NamedOutletService } from '#navigation';
import { signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import {
  ChoiceComponent,
  DelayPipe,
  NavFiltersButtonComponent,
  NavFiltersComponent,
  NotificationBlockComponent,
  SegmentBarComponent,
  SegmentManagerService,
} from '#ui';
import { equal } from '#util';
import { DeckLoadNoticeComponent } from '../deck-load-notice-component';
import { FollowedDeck } from '../followed-deck';
import { DeckScores } from '../scores/deck-scores';
import { toScoredDeck } from '../scores/score-rules';
import { SynergyFilter } from '../scores/synergy-filter';
import { DeckDistributionComponent } from './deck-distribution-component';
import { MetaSegmentComponent } from './meta-segment-component';
import { StatsChartsComponent } from './stats-charts-component';
import { StatsScoresComponent } from './stats-scores-component';
import { StatsSummaryComponent } from './stats-summary-component';
import { SynergySegmentComponent } from './synergy-segment-component';

const SEGMENTS = ['general', 'types', 'keywords', 'synergy', 'meta'];
/**
 * Counts entries, not copies: five entries of four cards each are still too few.
 */
const MIN_ENTRIES = 6;

/** The options of a `qv-choice` for a list of modes. */
function choiceOf<T extends string>(modes: readonly { value: T; title: string }[]) {
  return {
    values: modes.map(({ value }) => value),
    // A value without a matching mode is shown as it is.
    titleOf: (wanted: T) => modes.find(({ value }) => value === wanted)?.title ?? wanted,
  };
}

/** The statistics and the analysis of one deck, in the detail outlet. */
@Component({
  selector: 'app-decklist-stats',
  imports: [
    AsyncPipe,
    ChoiceComponent,
    DeckLoadNoticeComponent,
    DelayPipe,
    DeckDistributionComponent,
    MetaSegmentComponent,
    NavFiltersButtonComponent,
    NavFiltersComponent,
    NotificationBlockComponent,
    SegmentBarComponent,
    StatsChartsComponent,
    StatsScoresComponent,
    StatsSummaryComponent,
    SynergySegmentComponent,
    TemplateDetailComponent,
  ],
  providers: [SegmentManagerService],
  templateUrl: './decklist-stats-page.html',
  styleUrl: './decklist-stats-page.css',
})
export class DecklistStatsPage {
  private readonly access = inject(AccessService);
  private readonly outlets = inject(NamedOutletService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  /**
   * Only the presence of the parameter matters, so an empty value turns the name on as well.
   */
  private readonly showName = toSignal(this.route.queryParamMap.pipe(map((all) => all.has('sn'))));

  protected readonly segments = inject(SegmentManagerService);
  protected readonly segment = signalOf(this.segments.current$);
  /**
   * Recomputed when the user's rights change; the other four segments are open to everyone.
   */
  protected readonly allowedSegments = computed(() => {
    const hasSynergies = this.access.can(ACCESS_ACTIONS.cards.SYNERGIES.VIEW);
    return SEGMENTS.filter((segment) => hasSynergies || segment !== 'synergy');
  });

  /**
   * Both this and `DeckScores` inject services, so they have to be created during construction,
   * and the source has to come before the scores that read it.
   */
  protected readonly source = new FollowedDeck();
  protected readonly deck = this.source.deck;
  protected readonly scores = new DeckScores(this.source);
  protected readonly filter = new SynergyFilter();
  protected readonly collectionModes = choiceOf(SynergyQueryService.COLLECTION_MODES);
  protected readonly deckModes = choiceOf(SynergyQueryService.DECK_MODES);

  protected readonly title = computed(() =>
    this.showName() && this.deck() ? getDeckName(this.deck()) : 'Stats & Analysis',
  );
  /**
   * Comparing by content keeps the same array after an edit that does not touch the main deck, so
   * the components that receive it do not recompute.
   */
  protected readonly cards = computed(() => getNonTokenCards(this.deck()?.main), { equal });
  /**
   * Covers the sideboard too, unlike `cards`. While there is no deck, an object with an empty id
   * stands in, so the signal holds a list at any time.
   */
  protected readonly oracleIds = computed(() => toScoredDeck(this.deck() ?? { id: '' }).oracleIds, {
    equal,
  });
  protected readonly hasEnough = computed(() => (this.deck()?.main.length ?? 0) >= MIN_ENTRIES);
  protected readonly canAdd = computed(() => this.access.can(ACCESS_ACTIONS.cards.SYNERGIES.ADD));
  protected readonly typeLists = computed(() => {
    const hasTags = this.access.can(ACCESS_ACTIONS.decks.GROUP_CARDS_BY_TAGS);
    // The tags must stay first in this list, because a user without the right to them gets it from
    // the second item on.
    return (['tags', 'types', 'supertypes', 'subtypes'] as const).slice(hasTags ? 0 : 1);
  });

  constructor() {
    addIcons({ add });
    // Effects run later, so the allowed segments are set once directly before `manage` starts to
    // read the route. The effect then passes on later changes.
    this.segments.allow(this.allowedSegments());
    effect(() => this.segments.allow(this.allowedSegments()));
    this.segments.manage(this.route.queryParamMap).pipe(takeUntilDestroyed()).subscribe();
  }

  protected showAddSynergy(): void {
    const id = this.deck()?.id;
    // Without a loaded deck there is nothing to rate, and the call does nothing.
    if (id) this.openRating(['cards', 'details', 'deck', id]);
  }

  protected goToEditSynergy({ cards: [first, ...others] = [], score = 0 }: CardSynergy): void {
    const route = first && detailsRoute(first);
    // The first card becomes the route and the rest become its partners. Further entries of the
    // same card are removed, so a card is not offered as its own partner.
    const partners = others.filter(({ oracle_id }) => oracle_id !== first?.oracle_id);
    if (route) this.openRating(route, { id: partners.map(({ id }) => id), score });
  }

  /** The way back leads to the segment that is shown now. */
  private openRating(card: string[], query?: Params): void {
    // The active address is parsed and not edited as text, so its other query parameters survive
    // while `segment` is replaced.
    const back = this.router.parseUrl(this.outlets.getActiveRouteUrl());
    back.queryParams = { ...back.queryParams, segment: this.segment() };
    // The way back is added last, so nothing in `query` can replace it.
    const queryParams = { ...query, synergyBackHref: this.router.serializeUrl(back) };
    void this.outlets.navigate([...card, 'synergy'], { queryParams });
  }
}
