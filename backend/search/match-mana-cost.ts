const SYMBOL = /\{([^{}]+)\}|(?:\d+|[a-z])(?:\/[a-z])*/g;

interface Cost {
  /** Absent where the cost has no number. */
  generic?: number;
  symbols: Map<string, number>;
}

function readCost(text: string): Cost {
  const cost: Cost = { symbols: new Map() };
  for (const [bare, braced] of text.matchAll(SYMBOL)) {
    const symbol = braced ?? bare;
    if (/^\d+$/.test(symbol)) cost.generic = (cost.generic ?? 0) + Number(symbol);
    else cost.symbols.set(symbol, (cost.symbols.get(symbol) ?? 0) + 1);
  }
  return cost;
}

/**
 * Whether a cost has the wanted symbols, written with or without braces: at least as many of
 * each, or with `exact` just those. A wanted number must be the cost's own, except that "5gg" also
 * finds more generic mana; without a number the generic mana is free.
 */
export function matchManaCost(text: string, exact: boolean): (cost: string) => boolean {
  const wanted = readCost(text);
  if (wanted.generic === undefined && !wanted.symbols.size) return () => false;
  const allowsMore = !exact && wanted.symbols.size > 0;
  const enough = (held: number, count: number, more: boolean) =>
    more ? held >= count : held === count;
  const matches = ({ generic = -1, symbols }: Cost) =>
    (wanted.generic === undefined || enough(generic, wanted.generic, allowsMore)) &&
    (!exact || symbols.size === wanted.symbols.size) &&
    [...wanted.symbols].every(([symbol, count]) => enough(symbols.get(symbol) ?? 0, count, !exact));
  return (cost) => cost.split('//').some((half) => matches(readCost(half)));
}
