/** The tag order with one tag moved by a step, or nothing if it is absent or would pass an end. */
export function moveTag(
  order: readonly string[],
  name: string,
  step: number,
): string[] | undefined {
  const tag = name.trim().toLowerCase();
  const from = order.indexOf(tag);
  const to = from + step;
  if (from < 0 || to < 0 || to >= order.length) return undefined;
  return order.toSpliced(from, 1).toSpliced(to, 0, tag);
}
