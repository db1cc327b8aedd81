export interface SelectableGroup<T> {
  value: unknown;
  text: string;
  items: T[];
}

/** The named field of a record. Anything else, such as a plain text, stands for itself. */
export function itemField(item: unknown, field: string | undefined): unknown {
  return field && item && typeof item === 'object'
    ? (item as Record<string, unknown>)[field]
    : item;
}

/** The groups in the order of their first items. Without a field all items are one group. */
export function groupItems<T>(
  items: readonly T[],
  valueField: string | undefined,
  textField = valueField,
): SelectableGroup<T>[] {
  const groups = Map.groupBy(items, (item) => valueField && itemField(item, valueField));
  return Array.from(groups, ([value, members]) => ({
    value,
    text: valueField ? String(itemField(members[0], textField) ?? '') : '',
    items: members,
  }));
}
