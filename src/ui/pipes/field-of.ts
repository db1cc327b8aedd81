import { Objects } from '#util';

/** An item's field of a name or, where it has none, the value at that dotted path. */
export function fieldOf(item: unknown, name: string): unknown {
  return (item as Record<string, unknown> | null | undefined)?.[name] ?? Objects.get(item, name);
}
