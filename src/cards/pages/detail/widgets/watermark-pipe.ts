import { inject, Pipe, type PipeTransform } from '@angular/core';
import { catchError, map, type Observable, of } from 'rxjs';
import { CardsService } from '#cards/core';
import { getOwn, isPlainRecord, Strings } from '#util';

/** A watermark's display name; its own name if it has none, or while the names can't be had. */
@Pipe({ name: 'watermark' })
export class WatermarkPipe implements PipeTransform {
  private readonly cards = inject(CardsService);

  transform(watermark: string): Observable<string> {
    return this.cards.loadAllowedValues().pipe(
      map((allowed) => displayName(allowed['watermark_values'], watermark)),
      catchError(() => of(watermark)),
      map((name) => Strings.capitalizeFirst(name)),
    );
  }
}

function displayName(names: unknown, watermark: string): string {
  return String((isPlainRecord(names) && getOwn(names, watermark)) || watermark);
}
