/*
 * Turns the parameters of the current route into signals and feeds the synergy draft from them. A
 * change of the path parameters loads the subject and the preset cards together, and once both
 * have arrived an effect writes them to the SynergyDraft. The printings of the deck and the way
 * back come from the same parameters, without waiting for that load.
 */
import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import { rxResource, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { forkJoin, map, type Observable, of, switchMap, take } from 'rxjs';
import { type Card, CardPopulater } from '#cards/core';
import { DecksQuery, getCombinedZones } from '#decks/core';
import { NamedOutletService } from '#navigation';
import { signalOf } from '#platform';
import { equal, Numbers } from '#util';
import { SynergyDraft } from './synergy-draft';

type Coordinates = Partial<
  Record<'setcode' | 'number' | 'name' | 'deckId' | 'zone' | 'cardId', string>
>;

/** What the URL says: the subject, the deck whose cards are offered, a rating to edit, the way back. */
@Injectable()
export class SynergyRoute {
  private readonly route = inject(ActivatedRoute);
  private readonly draft = inject(SynergyDraft);
  private readonly populater = inject(CardPopulater);
  private readonly outlets = inject(NamedOutletService);
  private readonly decks = inject(DecksQuery);

  private readonly params$: Observable<Coordinates> = this.route.params;
  private readonly params = signalOf(this.params$);
  private readonly query = signalOf(this.route.queryParamMap);

  readonly namesDeckCard = computed(() => !!this.params().cardId);
  readonly namesSubject = computed(() => this.namesDeckCard() || !!this.params().setcode);

  readonly start = rxResource({
    params: this.params,
    stream: ({ params }) => forkJoin({ subject: this.subjectOf(params), presets: this.presets() }),
  });

  /** The printings of the deck. An edit that keeps them starts no new search. */
  readonly deckCardRefs = toSignal(
    this.params$.pipe(
      switchMap(({ deckId }) => this.decks.selectEntity(deckId)),
      map((deck) => [...new Set(getCombinedZones(deck).map(({ id }) => id))].sort()),
      map((ids) => ids.map((id) => ({ id }))),
    ),
    { equal },
  );

  /**
   * A synergyBackHref in the query comes first. Otherwise a deck card leads to
   * cards/details/deck/deckId/zone/cardId, and a printing to cards/details/setcode/number/name.
   */
  readonly backHref = computed(() => {
    const { deckId, zone, cardId, setcode, number, name } = this.params();
    const given = this.query().get('synergyBackHref');
    if (given) return given;
    if (!this.namesSubject()) return this.outlets.createUrlTree([]);
    const place = cardId ? ['deck', deckId, zone, cardId] : [setcode, number, name];
    const queryParams = { segment: 'synergy' };
    return this.outlets.createUrlTree(['cards', 'details', ...place], { queryParams });
  });

  constructor() {
    effect(() => {
      // Reading value() of a resource in its error state throws, so hasValue() has to be asked
      // first.
      if (!this.start.hasValue()) return;
      const { subject, presets } = this.start.value();
      // Only a new load should run this effect again. If the query or the draft were tracked here,
      // a change to them could write the loaded cards over the user's picks.
      untracked(() => {
        this.draft.disableFirst.set(this.namesSubject());
        this.draft.setSubject(subject ?? undefined);
        const score = Numbers.ensureInteger(this.query().get('score'));
        // Without presets there is no rating to edit, so the score is ignored as well.
        if (presets.length) this.draft.reset(presets, score);
      });
    });
  }

  /**
   * The cardId is tested before the setcode, as in backHref. forkJoin gives a result only when its
   * sources complete, hence the take(1) here and in presets().
   */
  private subjectOf({ cardId, setcode, number, name }: Coordinates): Observable<Card | null> {
    if (cardId) return this.populater.getId(cardId, { strict: true }).pipe(take(1));
    if (!setcode) return of(null);
    const place = { set_code: setcode, collector_number: number, name };
    return this.populater.getCoord(place, { strict: true }).pipe(take(1));
  }

  /**
   * Repeated query parameters are all read, and the cards found by id come before those found by
   * oracle_id.
   */
  private presets(): Observable<Card[]> {
    const lookups = (['id', 'oracle_id'] as const).map((property) =>
      this.populater.populate(this.query().getAll(property), { property }).pipe(take(1)),
    );
    return forkJoin(lookups).pipe(map((lists) => lists.flat()));
  }
}
