import { RESERVED_TAG } from '#cards/core';

/**
 * The tag order with a group's tag moved past the next tag that has a group on screen, or nothing
 * if there is none. Tags without one (such as "other" while every card is tagged) keep their order.
 */
export function moveTag(
  order: readonly string[],
  groupName: string,
  step: -1 | 1,
  shownNames: readonly string[],
): string[] | undefined {
  const tag = tagOf(groupName);
  const shownTags = shownNames.map(tagOf);
  const shown = order.filter((other) => shownTags.includes(other));
  const neighbour = shown.includes(tag) ? shown[shown.indexOf(tag) + step] : undefined;
  if (!neighbour) return undefined;
  return order.toSpliced(order.indexOf(tag), 1).toSpliced(order.indexOf(neighbour), 0, tag);
}

/** The untagged cards have a group for each type, and all of those stand for the reserved tag. */
function tagOf(groupName: string): string {
  return groupName.includes('Un-tagged') ? RESERVED_TAG : groupName.trim().toLowerCase();
}
