import { DOCUMENT, inject, Service } from '@angular/core';
import { topOverlay } from '#platform';
import { ScopedTimer } from '../events';

/** Browsers report a change of a live region, not what it begins with. */
const SETTLE_MS = 100;

/** Says what has changed elsewhere on the screen to those who don't see it. */
@Service()
export class Announcer {
  private readonly document = inject(DOCUMENT);
  private readonly timer = new ScopedTimer();
  private readonly region = this.document.createElement('div');

  constructor() {
    this.region.className = 'q-screen-reader';
    this.region.role = 'status';
  }

  /** A text replaces one that has not been said yet. */
  say(text: string): void {
    // A dialog silences the rest of the page.
    const place = topOverlay(this.document) ?? this.document.body;
    if (this.region.parentElement !== place) place.append(this.region);
    this.region.textContent = '';
    this.timer.start(SETTLE_MS, () => (this.region.textContent = text));
  }
}
