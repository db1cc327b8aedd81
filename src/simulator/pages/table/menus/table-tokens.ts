/*
 * Creates tokens and melded cards on the table and keeps a list of the tokens that belong to the
 * current deck. `initTokens` fills that list whenever the deck changes, and the subscription it
 * returns is the caller's to end. `createToken` is where the menu, the card sheets and melding
 * meet: it takes a given card or asks the player through the picker, then adds the result to the
 * simulator. The list is a convenience for the picker, so creation works before it has loaded.
 */
import { inject, Injectable } from '@angular/core';
import {
  catchError,
  distinctUntilChanged,
  firstValueFrom,
  map,
  type Observable,
  of,
  startWith,
  type Subscription,
  switchMap,
  take,
} from 'rxjs';
import {
  type Card,
  cardIsToken,
  type CardPart,
  CardPopulater,
  CardSearchClient,
} from '#cards/core';
import { getCombinedZones } from '#decks/core';
import { CardPickerService } from '#search/picker';
import { type ReducedDeck, type SimulatorCard, SimulatorService } from '#simulator/core';
import { PromptsService } from '#ui';
import { Numbers } from '#util';
import { TableSheets } from '../../actions/table-sheets';
import { powerAndToughness } from '../card-facts';
import type { CardSheetOptions } from '../card-sheet/card-sheet-options';

/** Creates tokens, emblems and melded cards, and knows those that the deck can make. */
@Injectable()
export class TableTokens {
  private readonly simulator = inject(SimulatorService);
  private readonly populater = inject(CardPopulater);
  private readonly search = inject(CardSearchClient);
  private readonly cardPicker = inject(CardPickerService);
  private readonly sheets = inject(TableSheets);
  private readonly prompts = inject(PromptsService);
  /**
   * Replaced as a whole by `initTokens` and empty until a deck's tokens arrive. `createToken`
   * offers it when the caller names no tokens.
   */
  private deckTokens: readonly Card[] = [];

  readonly showCardActionsOptions: CardSheetOptions = {
    // The catalogue can lack the token's printing. Then the player picks one, as from the menu.
    createTokensFn: async (parts) => {
      const tokens = await this.load(parts);
      return this.createToken(tokens.length ? { tokens } : {});
    },
    // One part is requested, so `createToken` normally gets a single card and skips the picker.
    // The card it adds is then joined with the melding ones. If it adds nothing, `melded` is
    // undefined and the simulator is left as it was.
    createMeldResultFn: async (melding, result) => {
      const tokens = await this.load([result]);
      if (!tokens.length) {
        const message = `${result.name} could not be loaded.`;
        await this.prompts.notifyMessage({ message, color: 'danger' });
        return;
      }
      const [melded] = (await this.createToken({ tokens, group: 'meld' })) ?? [];
      if (melded) this.simulator.meld(melding, melded);
    },
  };

  /** Loads the tokens of each deck that comes onto the table. */
  initTokens(): Subscription {
    // The order matters. An equal checksum starts no new load, and a new deck drops the load of
    // the previous one, so a late answer can't overwrite the newer list. `startWith` clears the
    // old deck's tokens at once, and `catchError` sits inside so that a failure does not end the
    // stream for later decks.
    return this.simulator.deckChanged$
      .pipe(
        distinctUntilChanged((a, b) => a.checksum === b.checksum),
        // Without the list, as when offline, the picker still opens.
        switchMap((deck) =>
          this.tokensOf$(deck).pipe(
            catchError(() => of([])),
            startWith([]),
          ),
        ),
      )
      .subscribe((tokens) => (this.deckTokens = tokens));
  }

  /** A single given token is created at once; otherwise the player picks one. */
  async createToken({ tokens, group }: { tokens?: readonly Card[]; group?: string } = {}): Promise<
    SimulatorCard[] | undefined
  > {
    const { simulator } = this;
    this.sheets.track('create-token');
    const picked =
      tokens?.length === 1
        ? { selected: tokens[0], quantity: 1 }
        : await this.sheets.answerOf(this.pick(tokens ?? this.deckTokens));
    const card = picked?.selected;
    // The player closed the picker without choosing, so nothing is added and callers get
    // undefined.
    if (!card) return undefined;
    return simulator.addTokens(card, {
      group,
      quantity: Numbers.ensureInteger(picked.quantity, 1),
      zone: simulator.defaultZone(card),
      role: simulator.defaultRole(card),
    });
  }

  private pick(candidates: readonly Card[]) {
    const layout = this.search.getQueryParser().joinTerms(['token', 'emblem']);
    // Keeps one printing of each card, the first that the filter meets. With ids a and b under the
    // same key, a stays and b is dropped. Because the id is stored, filtering the same results
    // again still keeps a. The map is made anew for each picker.
    const firstPrintings = new Map<string, string>();
    return this.cardPicker.chooseCard({
      title: 'Create a token / emblem',
      opts: { games: 'paper', layout, unique: true },
      population: candidates,
      populationDefault: candidates.length > 0,
      showDetailLabels: powerAndToughness,
      showFinishSelect: false,
      showSearch: true,
      showQuantitySelect: true,
      filterResults: ({ id, name, oracle_id }) => {
        const key = `${name} ${oracle_id}`;
        if (!firstPrintings.has(key)) firstPrintings.set(key, id);
        return firstPrintings.get(key) === id;
      },
    });
  }

  /** Gives none when offline. */
  private load(parts: readonly CardPart[]): Promise<Card[]> {
    const loading = firstValueFrom(this.populater.populate(parts.map(({ id }) => id)));
    // The rejection is caught before `answerOf` sees it, so a failed load looks like an empty one
    // to the callers, and each has its own answer to that.
    return this.sheets.answerOf(loading.catch(() => []));
  }

  private tokensOf$(deck: ReducedDeck): Observable<Card[]> {
    const entries = getCombinedZones(deck, { zones: ['main', 'sb', 'command'] });
    // An empty deck has no cards to ask about, so no search is sent.
    if (!entries.length) return of([]);
    const oracle_id = this.search.getQueryParser().joinTerms(entries.map((card) => card.oracle_id));
    // A token in the deck counts itself by its own id; other cards contribute their related parts.
    // Those parts need not be tokens, which is why the loaded cards are filtered at the end. A
    // card with two parts, one a token, leaves that token.
    const relatedIds = ({ id, layout, all_parts }: Card) => [
      layout === 'token' ? id : undefined,
      ...(all_parts ?? []).map((part) => part.id),
    ];
    return this.search
      .getAllCards({ oracle_id, select: ['all_parts'], limit: entries.length, unique: true })
      .pipe(
        take(1),
        switchMap((cards) => this.populater.populate(cards.flatMap(relatedIds))),
        take(1),
        map((cards) => cards.filter((card) => cardIsToken(card))),
      );
  }
}
