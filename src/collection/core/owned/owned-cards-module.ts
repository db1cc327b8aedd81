import {
  IndexCountPipe,
  IndexFilterPipe,
  NeededCardsPipe,
  OwnedCardsTotalPipe,
} from './count-pipes';
import { OwnedCardsPipe, OwnedCollectionCardsPipe, OwnedDeckCardsPipe } from './owned-cards-pipes';

/** The transforms that put owned and needed counts into templates. The services need no set-up. */
export const OwnedCardsModule = [
  IndexCountPipe,
  IndexFilterPipe,
  NeededCardsPipe,
  OwnedCardsTotalPipe,
  OwnedCardsPipe,
  OwnedCollectionCardsPipe,
  OwnedDeckCardsPipe,
] as const;
