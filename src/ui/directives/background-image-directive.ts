/*
 * An effect paints the image on the host and takes it away again once the URL is empty or the
 * directive is disabled.
 */
import { booleanAttribute, Directive, effect, input } from '@angular/core';
import { hostElement } from '../events';
import { cssUrl } from './css-url';

/** Covers its element with an image. */
@Directive({ selector: '[background-image]' })
export class BackgroundImageDirective {
  readonly image = input<string | null | undefined>(undefined, { alias: 'background-image' });
  readonly backgroundImageEnabled = input(true, { transform: booleanAttribute });

  constructor() {
    const { style } = hostElement();
    let painted = false;
    effect(() => {
      const url = this.backgroundImageEnabled() && this.image();
      if (url) {
        style.backgroundImage = cssUrl(url);
        style.backgroundSize = 'cover';
        style.backgroundPosition = 'center';
      } else if (painted) {
        // Runs only after a URL was painted here, so a host that never had one keeps its own
        // inline background.
        style.removeProperty('background-image');
      }
      painted = !!url;
    });
  }
}
