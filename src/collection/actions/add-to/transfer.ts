import {
  type CardDetails,
  type CardEntryFields,
  type CardLike,
  type CardRef,
  type Finish,
  getSupportedFinish,
} from '#cards/core/pure';
import { type Nil, Numbers } from '#util';
import { ownFinishOf } from '../own-finish-of';

/** What the caller handed in, and the full record of its printing. They may be one object. */
export interface OfferedCard {
  entry: CardRef & CardEntryFields;
  card: CardLike & CardRef;
}

/** What the user chose in the picker. Printing and quantity count only for a single card. */
export interface TransferChoice {
  version?: (CardLike & CardRef) | Nil;
  quantity?: number | Nil;
  finish?: Finish | Nil;
}

/** Copies of one printing on their way into a deck or binder. */
export interface Transfer extends CardRef {
  quantity: number;
  details: CardDetails & { finish: Finish };
}

/** Takes up to so many copies out of the source, and gives them as the source held them. */
export type TakeCopies = (
  entry: OfferedCard['entry'],
  quantity: number,
) => (CardRef & CardEntryFields & { quantity: number }) | undefined;

/** What arrives at the target. With `take` it is a move, and only what the source gave arrives. */
export function planTransfers(
  offered: readonly OfferedCard[],
  choice: TransferChoice,
  take?: TakeCopies,
): Transfer[] {
  const isSingle = offered.length === 1;
  return offered.flatMap(({ entry, card }) => {
    const wanted = Numbers.ensureInteger(isSingle ? (choice.quantity ?? 1) : entry.quantity);
    const given = wanted > 0 && (take ? take(entry, wanted) : entry);
    if (!given) return [];
    const version = (isSingle && !take && choice.version) || undefined;
    const { id, oracle_id } = version ?? given;
    const own = ownFinishOf(given);
    const asked = (isSingle ? (choice.finish ?? own) : (own ?? choice.finish)) ?? 'nonfoil';
    // A moved entry may have changed its printing since its card was loaded.
    const printing = version ?? (card.id === id ? card : { finishes: [asked] });
    const finish = getSupportedFinish(printing, { finish: asked, default: 'nonfoil' });
    const quantity = take ? Numbers.ensureInteger(given.quantity) : wanted;
    return { id, oracle_id, quantity, details: { ...given.details, finish } };
  });
}
