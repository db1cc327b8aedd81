const OPERATORS = {
  '>=': (order: number) => order >= 0,
  '<=': (order: number) => order <= 0,
  '!=': (order: number) => order !== 0,
  '>': (order: number) => order > 0,
  '<': (order: number) => order < 0,
  '=': (order: number) => order === 0,
};

const NUMBER = /^-?(\d+(\.\d*)?|\.\d+)$/;
const DAY = /^\d{4}-\d\d/;

export interface Comparison {
  operand: string;
  /** Whether a card's value stands in the asked relation to the operand, or to another value. */
  holds(value: string, other?: string): boolean;
}

/**
 * Compares two printed values; NaN if they have no order ("*" and 3). "1+*" counts as 1, "12a" as
 * 12.
 */
function orderOf(value: string, other: string): number {
  if (DAY.test(value)) return value.slice(0, other.length).localeCompare(other);
  const difference = parseFloat(value) - parseFloat(other);
  return Number.isNaN(difference) && value === other ? 0 : difference;
}

/** Reads a term such as ">=3"; nothing for one that does not begin with an operator. */
export function readComparison(text: string): Comparison | undefined {
  const [, operator, operand] = /^([<>!]=|[<>=]) ?(.+)$/.exec(text) ?? [];
  if (!operator || !operand) return undefined;
  const accepts = OPERATORS[operator as keyof typeof OPERATORS];
  return { operand, holds: (value, other = operand) => accepts(orderOf(value, other)) };
}

/** The ways in which a value may be written: a typed "2.50" is stored as "2.5". */
export function spellingsOf(text: string): string[] {
  return NUMBER.test(text) ? [text, String(Number(text))] : [text];
}
