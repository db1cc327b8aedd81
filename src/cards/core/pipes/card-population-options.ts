import type { Nil } from '#util';
import type { CardPopulateOptions } from '../database/card-populate-options';
import type { Card, CardLike } from '../records';
import type { RefPopulationOptions } from '../search/ref-population-options';

export type CardKeyProperty = NonNullable<CardPopulateOptions['property']>;

/** How a template has references to cards completed. */
export interface CardPopulationOptions<Ref = CardLike> {
  /** Cards that are at hand already, by their key. */
  population?: Readonly<Record<string, Card>> | Nil;
  /** The field by which a reference names its card; "id" unless given. */
  property?: CardKeyProperty;
  retainRefKeys?: RefPopulationOptions<Ref>['retainRefKeys'];
  /** Fields that every result starts from. */
  defaultValues?: CardLike;
}

export interface CardListPopulationOptions<Ref = CardLike> extends Omit<
  CardPopulationOptions<Ref>,
  'property'
> {
  /** Lists that track their entries by "refId" still name cards by "id". */
  property?: CardKeyProperty | 'refId';
  /** `false` uses only the population, and never asks for more. */
  populate?: boolean;
}
