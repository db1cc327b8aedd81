/*
 * Shows or hides a round button by how far a container has scrolled. It polls instead of listening
 * for scroll events: a timer has `check` compare the offset with `distance` and write `visible`,
 * which drives the template and `visible$`. A tap runs `hide`, which also holds the polling off
 * briefly.
 */
import { booleanAttribute, Component, effect, inject, input, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { DomController } from '@ionic/angular/dom-controller';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRippleEffect } from '@ionic/angular/ion-ripple-effect';
import { addIcons } from 'ionicons';
import { chevronUpOutline } from 'ionicons/icons';
import { Numbers } from '#util';
import { ScopedTimer } from '../events';

const MIN_INTERVAL_MS = 200;
const PAUSE_AFTER_CLICK_MS = 500;

/** A round button that shows once its container has scrolled a while; the page handles its tap. */
@Component({
  selector: 'qv-scroll-hint',
  imports: [IonIcon, IonRippleEffect],
  template: `
    <button
      type="button"
      class="ion-activatable"
      [class.visible]="visible()"
      [attr.aria-label]="text() ? null : inverted() ? 'Scroll on' : 'Scroll back'"
      (click)="hide()"
    >
      <ion-icon aria-hidden="true" [name]="icon()" />
      @if (text()) {
        <span>{{ text() }}</span>
      }
      <ion-ripple-effect />
    </button>
  `,
  styleUrl: './scroll-hint-component.css',
  host: { '[class.top]': 'side() === "top"' },
})
export class ScrollHintComponent {
  readonly distance = input(150, { transform: (px: unknown) => Numbers.ensureInteger(px, 150) });
  readonly icon = input('chevron-up-outline');
  /** Milliseconds between two looks at the scroll offset. */
  readonly interval = input(500, {
    // An interval of 50 is raised to 200, which limits how often the offset is read.
    transform: (ms: unknown) => Math.max(MIN_INTERVAL_MS, Numbers.ensureInteger(ms, 0)),
  });
  /** Show before the distance instead of after it. */
  readonly inverted = input(false, { transform: booleanAttribute });
  readonly scrollContainer = input<Element | null | undefined>(null);
  readonly side = input<'bottom' | 'top'>('bottom');
  readonly text = input<string | null>();

  private readonly pause = new ScopedTimer();
  protected readonly visible = signal(false);
  readonly visible$ = toObservable(this.visible);

  constructor() {
    addIcons({ chevronUpOutline });
    const dom = inject(DomController);
    effect((onCleanup) => {
      // Reading `interval()` here ties the effect to it, so a new value clears the old timer and
      // starts another. `check` runs later, outside the effect's tracking.
      const timer = setInterval(() => dom.read(() => this.check()), this.interval());
      onCleanup(() => clearInterval(timer));
    });
  }

  protected hide(): void {
    this.visible.set(false);
    // Otherwise the next look could find the offset still past the distance and bring the button
    // straight back.
    this.pause.start(PAUSE_AFTER_CLICK_MS);
  }

  private check(): void {
    if (this.pause.pending) return;
    // With a distance of 150, an offset of 200 shows the button and one of 150 doesn't; `inverted`
    // swaps the two. A missing container counts as offset 0.
    const past = (this.scrollContainer()?.scrollTop ?? 0) > this.distance();
    this.visible.set(past !== this.inverted());
  }
}
