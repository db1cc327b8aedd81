import type { SearchOptions } from '../query';
import type { Card } from '../records';

/** The page is blocked while a message is copied, so none carries more cards than this. */
export const CARDS_PER_MESSAGE = 500;

export type CardCacheRequest =
  | { operation: 'findById'; ids: readonly string[]; property: string; options?: SearchOptions }
  | { operation: 'findOneById'; id: string; property: string }
  | { operation: 'findOneBySCN'; set_code: string; collector_number: string }
  | { operation: 'findNames' }
  | { operation: 'put'; cards: readonly Card[] };

/** A request is answered with any number of parts, and then with its end or its failure. */
export type CardCacheAnswer =
  | { type: 'part'; cards: Card[] }
  | { type: 'end'; written: number }
  | { type: 'failure'; message: string };
