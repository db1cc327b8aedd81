import type { Nil } from '#util';
import type { CardLike, FinishSuffix, PricePoint, PriceVariation } from '../records';

/** Which of a card's prices is meant. */
export interface PriceQuery {
  point?: string | null;
  variation?: PriceVariation | null;
}

export interface PriceQuote {
  price: number | undefined;
  currency: string;
}

/** A source of prices. It reads them from the card record, and never fetches anything. */
export abstract class PriceProvider {
  protected abstract readonly id: string;
  protected abstract readonly name: string;
  protected abstract readonly points: readonly PricePoint[];
  protected abstract readonly defaultPoint: string;

  abstract getCurrency(query?: PriceQuery): string;

  abstract getPrice(card: CardLike | Nil, query?: PriceQuery): number | undefined;

  /** The paths in the card record by which the back end sorts on this price. */
  abstract getSortProperties(query?: PriceQuery): string[];

  /** The price with its currency, which for a source that mixes vendors depends on the card. */
  getQuote(card: CardLike | Nil, query?: PriceQuery): PriceQuote {
    return { price: this.getPrice(card, query), currency: this.getCurrency(query) };
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  getConfig(): { points: readonly PricePoint[] } {
    return { points: this.points };
  }

  getDefaultPoint(): string {
    return this.defaultPoint;
  }

  getPoint(value: string | Nil): PricePoint | undefined {
    return this.points.find((point) => point.value === value);
  }

  getPoints(): string[] {
    return this.points.map((point) => point.value);
  }

  hasPoint(value: string | Nil): boolean {
    return !!this.getPoint(value);
  }

  /** The point itself if this source has it, else the default one. */
  resolvePoint(value: string | Nil): string {
    return this.getPoint(value)?.value ?? this.defaultPoint;
  }
}

export function finishSuffix(variation: string | Nil): FinishSuffix {
  if (variation === 'foil') return '_foil';
  return variation === 'etched' ? '_etched' : '';
}

/** The same point serves two sources. */
export const TICKETS_DESCRIPTION = 'Only show prices to purchase via Magic Online Tickets.';
