/*
 * Splits a query at commas, then at "and" or "&&", and turns each term into one media feature. A
 * term that begins with a number counts as a width; others are looked up among the configured
 * names.
 */
import type { Breakpoint, MediaConfig } from './media-config';

/** Translates breakpoint queries such as "<md and portrait" into CSS media queries. */
export class MediaQueryParser {
  private readonly breakpoints: ReadonlyMap<string, Breakpoint>;

  constructor(breakpoints: MediaConfig['breakpoints']) {
    // A map finds only configured names, so a term like "constructor" does not hit an inherited
    // property.
    this.breakpoints = new Map(Object.entries(breakpoints));
  }

  cleanQuery(query: string): string {
    return query.replace(/\s+/g, ' ').trim();
  }

  parseQuery(query: string): string {
    return query
      .split(',')
      .map((single) => this.parseSingleQuery(single))
      .join(',');
  }

  parseSingleQuery(query: string): string {
    return query
      .split(/\band\b|&&/)
      .map((term) => this.parseTerm(term.replace(/\s/g, '')))
      .join(' and ');
  }

  private parseTerm(term: string): string {
    const [, operator, equals, name = ''] = /^(?:([<>])(=)?)?(.*)$/.exec(term) ?? [];
    const breakpoint: Breakpoint | undefined = parseFloat(name)
      ? { value: name, param: 'width' }
      : this.breakpoints.get(name);
    // Terms such as "print" or "(hover:none)" pass through, already stripped of spaces.
    if (!breakpoint) return term;
    if (typeof breakpoint === 'string') return breakpoint;

    const { param, value } = breakpoint;
    if (!operator) return `(${param}: ${value})`;
    const direction = operator === '<' ? -1 : 1;
    return `(${direction < 0 ? 'max' : 'min'}-${param}: ${shift(value, equals ? 0 : direction)})`;
  }
}

/** Moves a size by its smallest step, since the bounds of CSS are always inclusive. */
function shift(size: string, steps: number): string {
  const [, amount = '', unit = ''] = /^([^a-z]*)(.*)$/i.exec(size) ?? [];
  // A size without decimals counts as having one: "<40em" becomes 39.9em, while ">1.15rem" moves
  // by 0.01 to 1.16rem. Pixels move by 1.
  const decimals = amount.split('.')[1]?.length || 1;
  const step = unit === 'px' ? 1 : 10 ** -decimals;
  return `${Number((Number(amount) + steps * step).toFixed(decimals))}${unit}`;
}
