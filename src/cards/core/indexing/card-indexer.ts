import { Service } from '@angular/core';
import { indexify, listify } from './card-index';

/** Converts between flat lists of entries and the index in which a binder keeps them. */
@Service()
export class CardIndexer {
  static readonly instance = new CardIndexer();

  readonly indexify = indexify;
  readonly listify = listify;
}
