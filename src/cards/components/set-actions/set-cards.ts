import { inject, Service } from '@angular/core';
import { catchError, firstValueFrom } from 'rxjs';
import { type Card, CardPopulater, CardSearchClient, type CardSet } from '#cards/core';
import { ApiUtil } from '#core';
import { ActionCancelledError, PromptsService } from '#ui';
import type { Nil } from '#util';

/** A set's `card_count` leaves out some of its variants. */
const UNCOUNTED_PRINTINGS = 100;

/** Loads the printings of a set for the actions that work on all of them. */
@Service()
export class SetCards {
  private readonly client = inject(CardSearchClient);
  private readonly populater = inject(CardPopulater);
  private readonly prompts = inject(PromptsService);

  /** Loads the set's cards. Returns none at all when a request fails or the listing breaks off. */
  async load(set: CardSet, { store = true } = {}): Promise<Card[]> {
    const cards = await firstValueFrom(
      this.client
        .requireAllCards({
          select: CardPopulater.SELECTED_FIELDS,
          unique: false,
          limit: (set.card_count ?? 0) + UNCOUNTED_PRINTINGS,
          set_code: set.code,
        })
        .pipe(catchError(ApiUtil.handleError<Card[]>('getAllCards', []))),
    );
    if (store) void this.populater.put(cards);
    return cards;
  }

  /** The given cards, or else the set's. When those don't come, it says so and cancels the action. */
  async require(
    set: CardSet,
    given: readonly Card[] | Nil,
    options?: { store: boolean },
  ): Promise<readonly Card[]> {
    const cards = given?.length
      ? given
      : await this.prompts.doInSpinner(() => this.load(set, options));
    if (cards.length) return cards;
    await this.prompts.notifyMessage({ message: `The cards of ${set.name} could not be loaded.` });
    throw new ActionCancelledError();
  }
}
