import { distinctUntilChanged, type MonoTypeOperatorFunction } from 'rxjs';
import { Arrays } from '../arrays';
import { equal, type Nil } from '../objects';

type ItemOf<List> = List extends readonly (infer Item)[] ? NonNullable<Item> : never;

/** Drops a value that has the same lists and plain records as the one before. */
export function distinctEqual<T>(): MonoTypeOperatorFunction<T> {
  return distinctUntilChanged((a, b) => Arrays.areEqual(a, b));
}

/** Drops a list whose items have the same values at the keys; in any order, unless `order`. */
export function distinctListBy<List extends readonly unknown[] | Nil>(
  keys: NoInfer<keyof ItemOf<List> | readonly (keyof ItemOf<List>)[]>,
  { order = false } = {},
): MonoTypeOperatorFunction<List> {
  const compared = [keys].flat() as PropertyKey[];
  return distinctUntilChanged(equal, (list: List) => {
    const texts = (list ?? []).map((item) => JSON.stringify(valuesAt(item, compared)));
    return order ? texts : texts.sort();
  });
}

/** Drops a record that has the same values as the one before at the keys, or at all its keys. */
export function distinctProps<T extends object | Nil>(
  ...keys: NoInfer<keyof NonNullable<T>>[]
): MonoTypeOperatorFunction<T> {
  // Texts are kept in place of the record, so that one changed in place is noticed too.
  return distinctUntilChanged(equal, (record: T) => {
    const compared: PropertyKey[] = keys.length ? keys : Object.keys(record ?? {});
    const texts = valuesAt(record, compared).map((value) => JSON.stringify(value));
    return new Map(compared.map((key, index) => [key, texts[index]]));
  });
}

function valuesAt(record: unknown, keys: readonly PropertyKey[]): unknown[] {
  return keys.map((key) => (record as Record<PropertyKey, unknown> | Nil)?.[key]);
}
