import {
  Component,
  ElementRef,
  inject,
  input,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-icon.js';

/**
 * What a build takes for "@ionic/angular/ion-icon" (see `paths` in tsconfig.app.json). It wraps
 * the element that Ionic's own components use; the package's wrapper loads a second copy of it,
 * with a runtime of its own.
 */
@Component({ selector: 'ion-icon', template: '<ng-content />' })
export class IonIcon implements OnChanges {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly name = input<string>();
  /** The URL of an SVG file, or an export of "ionicons/icons". */
  readonly src = input<string>();
  /** A name or a URL. */
  readonly icon = input<unknown>();
  readonly ios = input<string>();
  readonly md = input<string>();
  readonly mode = input<string>();
  readonly color = input<string>();
  readonly size = input<string>();
  readonly flipRtl = input<boolean>();
  readonly lazy = input<boolean>();
  readonly sanitize = input<boolean>();

  constructor() {
    defineCustomElement();
  }

  /** Only the inputs in use are handed on, so that the element keeps its defaults for the rest. */
  ngOnChanges(changes: SimpleChanges): void {
    for (const [name, change] of Object.entries(changes)) {
      Reflect.set(this.element, name, change?.currentValue);
    }
  }
}
