/*
 * Loads the archetypes of the shown format and turns them into visible rows. The source feeds both
 * the rows and two lazily computed price promises, one for full decks and one for what the user
 * still needs. The sort order picks the promise that `pricing` awaits, and `visible` combines
 * rows, prices, search term and order. Prices arrive later than rows, so rows are shown without
 * them at first.
 */
import {
  computed,
  inject,
  Injectable,
  linkedSignal,
  resource,
  signal,
  untracked,
} from '@angular/core';
import { rxResource, toSignal } from '@angular/core/rxjs-interop';
import type { Observable } from 'rxjs';
import { type CardLike, CardValuationService } from '#cards/core';
import { CollectionIndexAnalyzer, NeedsService } from '#collection/core';
import { type Deck, getCombinedZones, PLAYED_ZONES } from '#decks/core';
import { type MetagameArchetype, MetagameService } from '#metagame/core';
import { signalOf } from '#platform';
import { loaded } from '#ui';
import { ShownFormat } from '../shared/shown-format';
import { type ArchetypePrices, toArchetypeRows, visibleRows } from './archetype-rows';

/**
 * `isMine` records which kind of price the map holds, so that kept prices of the other kind can be
 * told apart.
 */
interface Pricing {
  isMine: boolean;
  byId: ArchetypePrices;
}

/**
 * The archetypes of the shown format, filtered, priced and sorted. Each kind of price is worked out
 * only once an order needs it, and is kept until the archetypes or the binders change.
 */
@Injectable()
export class ArchetypeList {
  private readonly metagame = inject(MetagameService);
  private readonly needs = inject(NeedsService);
  private readonly valuation = inject(CardValuationService);
  private readonly binders = toSignal(inject(CollectionIndexAnalyzer).getCollectionBinders$());

  readonly format = new ShownFormat();
  readonly term = signal('');
  readonly sortMode = signalOf(this.metagame.query.selectSortByMode$);

  private readonly source = loaded(
    rxResource({ params: this.format.value, stream: ({ params }) => this.load(params) }),
  );
  readonly archetypes = this.source.value;
  readonly hasFailed = computed(() => this.format.hasFailed() || this.source.hasFailed());

  private readonly isMine = computed(() => this.sortMode().includes('my price'));
  private readonly fullPrices = computed(() =>
    this.price(false, (deck) => getCombinedZones(deck, { zones: PLAYED_ZONES })),
  );
  /**
   * Undefined until the binders have arrived, which keeps the resource from loading. With four
   * copies in the deck and three owned, one is priced.
   */
  private readonly myPrices = computed(() => {
    const binders = this.binders();
    return (
      binders &&
      this.price(true, (deck) => {
        const { missing, wanted } = this.needs.calculateNeededCards(deck, binders);
        return [...missing, ...wanted];
      })
    );
  });
  private readonly pricing = loaded(
    resource({
      // Only the chosen signal is read, so the other kind is not worked out. A computed signal
      // keeps its promise, so going back to an earlier order awaits the same one again without a
      // new valuation.
      params: () => (this.isMine() ? this.myPrices() : this.fullPrices()),
      loader: ({ params }) => params,
    }),
  );
  /** After a binder edit the old prices stand until the new ones are there, so that no row jumps. */
  private readonly prices = linkedSignal<Pricing | undefined, Pricing | undefined>({
    source: this.pricing.value,
    // While new prices load, `pricing` is undefined and the last value stays.
    computation: (pricing, previous) => pricing ?? previous?.value,
  });

  private readonly rows = computed(() => {
    const archetypes = this.archetypes();
    return archetypes && toArchetypeRows(archetypes);
  });
  readonly visible = computed(() => {
    const [rows, prices] = [this.rows(), this.prices()];
    // After a switch between the two kinds the kept prices may still be of the other one; they are
    // then left out rather than shown under the wrong order.
    const byId = prices?.isMine === this.isMine() ? prices.byId : undefined;
    return rows && visibleRows(rows, this.term(), this.sortMode(), byId);
  });

  load(format: string): Observable<MetagameArchetype[]> {
    return this.metagame.loadTopArchetypes(format, { populate: true, deckLimit: 0 });
  }

  retry(): void {
    this.format.retry();
    this.source.retry();
  }

  /**
   * `archetypes` is read outside `untracked`, so a new list prices again, while signals read
   * during the valuation do not become dependencies. The decks are valued in parallel, and one
   * rejection rejects the whole promise.
   */
  private price(isMine: boolean, cardsOf: (deck: Deck | undefined) => CardLike[]) {
    const archetypes = this.archetypes();
    const statsOf = async ({ id, example }: MetagameArchetype) =>
      [id, await this.valuation.getStats(cardsOf(example), { summary: true })] as const;
    return (
      archetypes &&
      untracked(async (): Promise<Pricing> => {
        return { isMine, byId: new Map(await Promise.all(archetypes.map(statsOf))) };
      })
    );
  }
}
