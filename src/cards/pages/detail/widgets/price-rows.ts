import type { CardLike } from '#cards/core';

export interface PriceRow {
  /** The row's label. Defaults to the symbol of its currency. */
  label?: string;
  currency: string;
  normal?: number;
  foil?: number;
}

/** A printing's prices in groups: those in dollars, then the others. Buy prices alone are none. */
export function priceRowsOf({ prices, finishes = [] }: CardLike): PriceRow[][] {
  const { tcgplayer, cardkingdom, scryfall } = prices ?? {};
  const { prices: normal, prices_foil: foil } = tcgplayer ?? {};
  const hasNormal = finishes.includes('nonfoil');
  const hasFoil = finishes.includes('foil') || finishes.includes('etched');

  const dollars: PriceRow[] = [];
  const add = (label: string, normal?: number, foil?: number) =>
    dollars.push(rowOf({ label, currency: 'USD', normal, foil }));
  if (normal || foil) {
    add('Low', normal?.low, foil?.low);
    add('Market', normal?.market, foil?.market || scryfall?.usd_foil);
    add('High', normal?.high, foil?.high);
  }
  const { usd_buy, usd_foil_buy } = cardkingdom ?? {};
  if (usd_buy || usd_foil_buy) add('Buy', hasNormal ? usd_buy : 0, hasFoil ? usd_foil_buy : 0);

  const others = (['tix', 'eur'] as const).flatMap((base) => {
    const currency = base.toUpperCase();
    const plain = scryfall?.[base];
    const foil = scryfall?.[`${base}_foil`];
    if (!plain && !foil) return [];
    return rowOf(hasNormal ? { currency, normal: plain, foil } : { currency, foil: foil || plain });
  });

  if (!normal && !foil && !others.length) return [];
  return [dollars, others].filter((group) => group.length);
}

/** An amount of 0 stands for no price. */
function rowOf(row: PriceRow): PriceRow {
  return { ...row, normal: row.normal || undefined, foil: row.foil || undefined };
}
