import { Service } from '@angular/core';
import type { Nil } from '#util';
import type { PriceMotionData, PriceMotionView } from '../catalogue';
import type { PriceMover } from '../search';

@Service()
export class PriceMotionService {
  /** The movers that the view asks for; none when the data has no such list. */
  getMotionData(
    data: Pick<PriceMotionData, 'categories'> | Nil,
    view: PriceMotionView | Nil,
  ): PriceMover[] {
    if (!view) return [];
    return data?.categories?.[view.category]?.[view.period]?.[view.metric]?.[view.point] ?? [];
  }
}
