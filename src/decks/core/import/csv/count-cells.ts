import { MONEY, readCondition, readFinish } from '../import-texts';

export const MOST_USUAL_COPIES = 4;
/** "4 szt.", "2 NM", "1 NM, 1 HP", but not "10E" */
const WITH_UNIT = /^\d{1,2}(?: \p{L}+|[\p{Ll}\p{Lo}]+)\.?(?:[,;/+ ]+\d{1,2} ?\p{L}+\.?)*$/u;
const PRICE_UNIT = new RegExp(String.raw`\d ?${MONEY}\.?$`, 'u');
const SUM = /^\d{1,2} ?\+ ?\d{1,2}$/;

export function isNumber(cell: string): boolean {
  return /^\D{0,2}\d+\D?$/.test(cell);
}

/** Whether the numbers can be copies: collector numbers are larger. */
export function areSmallCounts(cells: readonly string[]): boolean {
  const counts = cells.map(Number);
  const isUsual = counts.filter((count) => count <= MOST_USUAL_COPIES).length > counts.length / 2;
  return (
    isUsual && !areRising(cells) && counts.every((count) => Number.isInteger(count) && count < 100)
  );
}

/** Whether the numbers rise from row to row, as those of rows and of a set's cards do. */
export function areRising(cells: readonly string[]): boolean {
  const numbers = cells.map(Number);
  const isNext = (number: number, index: number) =>
    number === index + 1 || (numbers.length > 3 && number > (numbers[index - 1] ?? 0));
  return numbers.length > 1 && numbers.every(isNext);
}

/** Whether the numbers never fall and don't stay the same either. */
export function areSorted(cells: readonly string[]): boolean {
  const numbers = cells.map(Number);
  return (
    new Set(numbers).size > 1 && numbers.every((number, at) => number >= (numbers[at - 1] ?? 0))
  );
}

/** Whether a unit behind each number, or a sum, shows that they count copies. */
export function areMarkedCounts(cells: readonly string[]): boolean {
  const units = new Set(cells.flatMap((cell) => cell.match(/\p{L}+/gu) ?? []));
  const areKnown = [...units].every((unit) => readCondition(unit) ?? readFinish(unit));
  const areUnits =
    (units.size === 1 || areKnown) &&
    cells.every((cell) => WITH_UNIT.test(cell) && !PRICE_UNIT.test(cell));
  return cells.length > 1 && (areUnits || cells.every((cell) => SUM.test(cell)));
}
