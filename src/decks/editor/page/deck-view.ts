import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, switchMap } from 'rxjs';
import { UserQuery } from '#core';
import { ActiveDeckService, DecksQuery, getZoneSegments, type WorkZone } from '#decks/core';
import { signalOf } from '#platform';
import { OpenDeck } from './open-deck';

export type IdeasSegment = 'mine' | 'recommended';

/** The active deck and the display settings as signals, read once for a page and all its rows. */
@Injectable()
export class DeckView {
  // First, since it makes the page's deck the active one.
  private readonly open = inject(OpenDeck);
  private readonly active = inject(ActiveDeckService);
  private readonly query = inject(DecksQuery);
  private readonly user = inject(UserQuery);

  private readonly activeDeck = toSignal(this.active.deck$);
  private readonly activePopulated = toSignal(this.active.populatedDeck$);
  /** Undefined while another deck is still the active one. */
  readonly deck = computed(() => this.ifOwn(this.activeDeck()));
  readonly populatedDeck = computed(() => this.ifOwn(this.activePopulated()));
  readonly id = computed(() => this.deck()?.id);
  readonly isLoaded = computed(() => !!this.populatedDeck());

  private readonly activeRight = toSignal(this.active.canEdit$);
  private readonly activeEditing = toSignal(this.active.editing$);
  /** The real right, which every write needs. */
  readonly mayEdit = computed(() => !!this.id() && !!this.activeRight());
  /** Whether the editing controls show, as they also do in a guided tour. */
  readonly canEdit = computed(() => this.mayEdit() || (!!this.id() && this.open.isTouring()));
  readonly editing = computed(() => this.canEdit() && !!this.activeEditing());
  readonly dirty = toSignal(this.active.dirty$, { initialValue: false });
  readonly syncState = toSignal(this.active.syncState$);

  readonly name = toSignal(this.active.name$);
  readonly format = toSignal(this.active.format$, { initialValue: 'unknown' });
  readonly isInventory = toSignal(this.active.isInventoryEnabled$, { initialValue: false });
  readonly averageCMC = toSignal(this.active.statsAverageCMC$);
  readonly counts = toSignal(this.active.zoneCounts$);
  readonly violations = toSignal(this.active.violations$, { initialValue: [] });
  readonly selected = toSignal(this.active.selected$, { initialValue: [] });
  readonly population = toSignal(this.active.populationById$);

  readonly zone = signalOf(this.active.activeZoneKey$.pipe(map((zone) => zone as WorkZone)));
  private readonly activeSegments = toSignal(this.active.zoneSegments$, { initialValue: [] });
  /** A guided tour shows the tab of the ideas too, which only the owner has otherwise. */
  readonly zoneSegments = computed(() =>
    this.canEdit() && !this.mayEdit()
      ? getZoneSegments(this.format(), true)
      : this.activeSegments(),
  );
  readonly ideasSegment = signal<IdeasSegment>('mine');

  readonly displayMode = signalOf(this.query.selectDisplayMode$);
  readonly groupByMode = signalOf(this.query.selectGroupByMode$);
  readonly displayPrices = signalOf(this.query.selectDisplayCardPrices$);
  readonly displayFinish = signalOf(this.query.selectDisplayCardFinish$);
  /** Null where each printing shows its own price. */
  readonly priceRange = signalOf(
    this.query.selectPriceSummaryRange$.pipe(map((range) => (range === 'exact' ? null : range))),
  );
  /** Whether card images are kept on the device. */
  readonly cached = toSignal(
    this.active.canEdit$.pipe(
      switchMap((isOwn) =>
        this.user.selectImageCacheEnabled('decks', { modes: isOwn ? ['mine', 'all'] : ['all'] }),
      ),
    ),
    { initialValue: false },
  );

  constructor() {
    // The format has changed, or the right to see the ideas is gone.
    effect(() => {
      const [zone, segments] = [this.zone(), this.zoneSegments()];
      const isLeft = this.id() && segments.length && !segments.some((one) => one.zone === zone);
      if (isLeft) untracked(() => this.setZone('main'));
    });
  }

  setZone(zone: WorkZone): void {
    this.active.activeZoneKey$.next(zone);
  }

  private ifOwn<D extends { id: string }>(deck: D | undefined): D | undefined {
    return deck?.id === this.open.shownId() ? deck : undefined;
  }
}
