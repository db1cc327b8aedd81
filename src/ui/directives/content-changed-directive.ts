/*
 * Passes each batch from `nodeChanges` on as an output, together with the host's ElementRef.
 */
import { Directive, ElementRef, inject } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { nodeChanges } from './node-changes';

/** Reports when nodes are added or removed anywhere inside its element. */
@Directive({ selector: '[contentChanged]', exportAs: 'contentChanged' })
export class ContentChangedDirective {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);

  /**
   * Has to stay below `element`, which its initialiser reads. The observer runs only while the
   * output has a listener.
   */
  readonly contentChanged = outputFromObservable(
    nodeChanges(this.element.nativeElement).pipe(
      map((changes) => ({ element: this.element, changes })),
    ),
  );
}
