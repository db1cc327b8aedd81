/*
 * Lets templates show draw odds, which hyperGeometric works out from the piped count.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';
import { type DrawProbabilities, hyperGeometric, type HyperGeometricOptions } from '../rules';

/** The odds of drawing a card: `(4 | hypergeometric: { populationTotal: 60 }).gte`. */
@Pipe({ name: 'hypergeometric' })
export class HypergeometricPipe implements PipeTransform {
  transform(copies: number | Nil, options?: HyperGeometricOptions): DrawProbabilities {
    // Null or undefined copies count as 0, while absent options are passed on as undefined.
    return hyperGeometric(copies ?? 0, options);
  }
}
