/** A shuffle that comes out the same on every device for the same seed. */
export function seededShuffle<T>(values: readonly T[], seed: number, multiplier: number): T[] {
  const list = [...values];
  for (let length = list.length, count = seed; length > 0; length--, count++) {
    const wave = 10000 * (Math.abs((((count * multiplier) / Math.PI) % 4) - 2) - 1);
    const other = Math.floor((wave - Math.floor(wave)) * length);
    [list[length - 1], list[other]] = [list[other] as T, list[length - 1] as T];
  }
  return list;
}
