// The rules by which the combined source falls back from one vendor to the next.

import type { Nil } from '#util';
import { getSupportedFinish } from '../analyzer/card-rules';
import {
  type CardLike,
  type Finish,
  type PriceBase,
  type PriceRange,
  type PriceResult,
  TIX,
} from '../records';
import { finishSuffix, type PriceQuery } from './price-provider';

/** A lookup's answer before a missing price has become 0. */
export interface PriceDetail extends Omit<PriceResult, 'price'> {
  price: number | null;
}

export interface PriceDetailQuery extends PriceQuery {
  /** Falls back to the card's default price. */
  default?: boolean;
  /** Falls back to other points and vendors for the same finish. */
  defaultSimilar?: boolean;
}

export interface PriceSummaryQuery extends PriceQuery {
  range?: PriceRange;
}

/** Spelled out, since joining them anew for every card of a collection takes longer than the rest. */
const KEYS = {
  nonfoil: { tcgplayer: 'prices', usd: 'usd', eur: 'eur', tix: 'tix' },
  foil: { tcgplayer: 'prices_foil', usd: 'usd_foil', eur: 'eur_foil', tix: 'tix_foil' },
  etched: { tcgplayer: 'prices_etched', usd: 'usd_etched', eur: 'eur_etched', tix: 'tix_etched' },
} as const;

/** The finish in which an entry is held, as far as its card exists in it. */
export function getHeldFinish(card: CardLike | Nil): Finish {
  return getSupportedFinish(card, { finish: card?.details?.finish, default: 'nonfoil' });
}

export function getPriceDetail(card: CardLike | Nil, query: PriceDetailQuery = {}): PriceDetail {
  const detail: PriceDetail = {
    currency: null,
    default: false,
    point: query.point || 'default',
    price: null,
    variation: query.variation || 'default',
  };
  if (!card?.prices) return detail;
  if (detail.point === 'default' && detail.variation === 'default') return getDefaultPrice(card);

  const point = detail.point === 'default' ? 'market' : detail.point;
  const finish = detail.variation === 'default' ? getHeldFinish(card) : detail.variation;
  const keys = KEYS[finish!] ?? KEYS.nonfoil;
  const { tcgplayer, cardkingdom, scryfall } = card.prices;
  const tcg = tcgplayer?.[keys.tcgplayer];
  let price: number | undefined;
  switch (point) {
    case 'high':
    case 'low':
    case 'market':
    case 'mid':
      detail.currency = 'USD';
      price = tcg?.[point];
      if (!price && query.defaultSimilar) {
        price =
          tcg?.market ?? tcg?.low ?? tcg?.mid ?? cardkingdom?.[keys.usd] ?? scryfall?.[keys.usd];
      }
      break;
    case 'usd':
    case 'eur':
      detail.currency = point === 'eur' ? 'EUR' : 'USD';
      price = scryfall?.[keys[point]];
      if (!price && query.defaultSimilar) {
        price = tcg?.market || tcg?.low || tcg?.mid || cardkingdom?.[keys.usd];
        if (price) detail.currency = 'USD';
      }
      break;
    case TIX:
      detail.currency = 'TIX';
      price = scryfall?.tix || undefined;
  }
  if (!price && query.default) return getDefaultPrice(card, point);
  detail.point = point;
  detail.variation = finish;
  detail.price = price ?? null;
  return detail;
}

/** The price that best stands for a card: dollars or euros on paper, else tickets. */
export function getDefaultPrice(card: CardLike | Nil, point?: string | null): PriceDetail {
  const detail: PriceDetail = {
    currency: null,
    default: true,
    point: point || 'default',
    price: null,
    variation: 'default',
  };
  if (!card?.prices) return detail;

  const finish = getHeldFinish(card);
  const keys = KEYS[finish];
  const { tcgplayer, cardkingdom, scryfall, summary } = card.prices;
  const onPaper = card.games?.includes('paper');

  if (onPaper && point !== TIX) {
    const tcg = tcgplayer?.[keys.tcgplayer];
    const currency = point === 'eur' ? 'EUR' : 'USD';
    const price =
      point === 'eur'
        ? scryfall?.[keys.eur]
        : tcg?.market || scryfall?.[keys.usd] || tcg?.mid || cardkingdom?.[keys.usd];
    if (price || !summary) return { ...detail, currency, price: price ?? null };
    return { ...detail, ...getPriceSummary(card, { point, variation: finish }), currency };
  }

  if (point !== TIX && !card.games?.includes('mtgo')) return detail;
  if (!onPaper) {
    detail.currency = 'TIX';
    detail.price = (finish === 'foil' && scryfall?.tix_foil) || scryfall?.tix || 0;
  }
  return detail.price || !summary
    ? detail
    : { ...detail, ...getPriceSummary(card, { point: TIX }) };
}

/** A price over all printings of the card. */
export function getPriceSummary(card: CardLike | Nil, query: PriceSummaryQuery = {}): PriceDetail {
  const range = query.range ?? 'budget';
  const finish = getSupportedFinish(card, { finish: query.variation }) ?? 'nonfoil';
  const base = baseOf(getPriceSummaryPoint(query.point, finish));
  const amounts = card?.prices?.summary?.[range];

  // The cheapest copy is the cheapest, whether it is foil or not.
  const competes = range === 'lowest' || range === 'budget';
  const nonfoil = (competes && amounts?.[base]) || undefined;
  const foil = (competes && amounts?.[KEYS.foil[base]]) || undefined;
  const cheapest = nonfoil && foil ? Math.min(nonfoil, foil) : (nonfoil ?? foil);
  return {
    currency: base.toUpperCase(),
    point: baseOf(query.point ?? ''),
    price: cheapest ?? amounts?.[KEYS[finish][base]] ?? null,
    summary: range,
    variation: nonfoil ? 'nonfoil' : finish,
  };
}

/** The key under which the summaries keep a point's amount. */
export function getPriceSummaryPoint(point: string | Nil, finish: string | Nil): string {
  if (point === TIX) return finish === 'foil' ? KEYS.foil.tix : TIX;
  return cardFinishSummarySuffix(point === 'eur' ? 'eur' : 'usd', finish);
}

export function cardFinishSummarySuffix(base: string, finish: string | Nil): string {
  return base + finishSuffix(finish);
}

function baseOf(point: string): PriceBase {
  if (point.includes(TIX)) return TIX;
  return point.includes('eur') ? 'eur' : 'usd';
}
