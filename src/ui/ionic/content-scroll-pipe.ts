import { Pipe, type PipeTransform } from '@angular/core';
import { from, type Observable, of } from 'rxjs';

/** The scroll container of a content element, once it has one. */
@Pipe({ name: 'ionContentScroll' })
export class ContentScrollPipe implements PipeTransform {
  transform(
    content: { getScrollElement(): Promise<HTMLElement> } | null | undefined,
  ): Observable<HTMLElement | null> {
    return content ? from(content.getScrollElement()) : of(null);
  }
}
