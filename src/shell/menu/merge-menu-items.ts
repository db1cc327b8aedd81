import { Objects } from '#util';
import { MENU_SLOTS, type MenuItem, type MenuProvider } from './menu-item';

/** All entries by slot and, within a slot, by the priority of their providers. */
export function mergeMenuItems(providers: readonly MenuProvider[]): MenuItem[] {
  const priorityOf = (provider: MenuProvider) => provider.getMenuPriority?.() ?? 0;
  const items = providers
    .toSorted((a, b) => priorityOf(a) - priorityOf(b))
    .flatMap((provider) => provider.getMenuItems());
  return MENU_SLOTS.flatMap((slot) => items.filter((item) => (item.slot ?? 'primary') === slot));
}

export function areSameMenuItems(a: readonly MenuItem[], b: readonly MenuItem[]): boolean {
  return a.length === b.length && a.every((item, index) => isSameItem(item, b[index]!));
}

/** Commands count by value; streams and actions only when they are the very same. */
function isSameItem(a: MenuItem, b: MenuItem): boolean {
  return (Object.keys({ ...a, ...b }) as (keyof MenuItem)[]).every((field) =>
    Array.isArray(a[field]) ? Objects.areDeeplyEqual(a[field], b[field]) : a[field] === b[field],
  );
}
