import { Pipe, type PipeTransform } from '@angular/core';
import { detailsRoute } from './viewed-card';

/** A card's route stays the same list, so that its link is not worked out anew with each redraw. */
@Pipe({ name: 'detailsRoute' })
export class DetailsRoutePipe implements PipeTransform {
  readonly transform = detailsRoute;
}
