import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  type ElementRef,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { ScopedTimer } from '#ui';
import { Arrays } from '#util';
import type { Slider } from './slider';

/** The library is fetched once the first screen has been painted. */
const LOAD_DELAY = 50;

const prefersStillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

/**
 * Shows its children as slides, `perView` at a time. If there are more, they can be dragged and
 * move on by themselves, except under the pointer, with the focus inside and out of view.
 */
@Component({
  selector: 'app-carousel',
  template: `
    <div #viewport class="viewport">
      <div class="track"><ng-content /></div>
    </div>
    @if (isSliding()) {
      <div class="bullets">
        @for (stop of stops(); track stop) {
          <button
            type="button"
            [attr.aria-label]="'Slide ' + (stop + 1)"
            [attr.aria-current]="stop === selected()"
            (click)="show(stop)"
          ></button>
        }
      </div>
    }
  `,
  styleUrl: './carousel-component.css',
  host: {
    role: 'group',
    'aria-roledescription': 'carousel',
    '[attr.aria-label]': 'label()',
    '[style.--per-view]': 'perView()',
    '(pointerenter)': 'isPointedAt.set(true)',
    '(pointerleave)': 'isPointedAt.set(false)',
    '(focusin)': 'hasFocus.set(true)',
    '(focusout)': 'hasFocus.set(false)',
  },
})
export class CarouselComponent {
  readonly label = input.required<string>();
  /** The number of children. */
  readonly slides = input.required<number>();
  readonly perView = input.required<number>();
  /** Milliseconds for which a slide stands. */
  readonly delay = input.required<number>();

  private readonly viewport = viewChild.required<ElementRef<HTMLElement>>('viewport');
  private readonly timer = new ScopedTimer();
  private readonly slider = signal<Slider | undefined>(undefined);
  private readonly isInView = signal(false);

  protected readonly isPointedAt = signal(false);
  protected readonly hasFocus = signal(false);
  protected readonly selected = signal(0);
  protected readonly stops = computed(() => Arrays.range(this.slides() - this.perView() + 1));
  protected readonly isSliding = computed(() => this.slides() > this.perView());

  constructor() {
    afterRenderEffect((onCleanup) => {
      if (this.isSliding()) onCleanup(this.startSliding(this.viewport().nativeElement));
    });
    effect(() => {
      const isResting = this.isPointedAt() || this.hasFocus() || !this.isInView();
      this.slider()?.play(!isResting && !prefersStillness());
    });
  }

  protected show(index: number): void {
    this.selected.set(index);
    this.slider()?.show(index, { jump: prefersStillness() });
  }

  /** Returns the function that ends it. */
  private startSliding(viewport: HTMLElement): () => void {
    let slider: Slider | undefined;
    let hasEnded = false;
    // A page that Ionic keeps behind another one counts as out of view too.
    const observer = new IntersectionObserver((entries) =>
      this.isInView.set(!!entries.at(-1)?.isIntersecting),
    );
    const start = async () => {
      const { Slider } = await import('./slider');
      if (hasEnded) return;
      slider = new Slider(viewport, this.delay(), (index) => this.selected.set(index));
      slider.show(this.selected(), { jump: true });
      this.slider.set(slider);
      observer.observe(viewport);
    };
    this.timer.start(LOAD_DELAY, () => void start());
    return () => {
      hasEnded = true;
      observer.disconnect();
      slider?.destroy();
      this.slider.set(undefined);
      this.selected.set(0);
    };
  }
}
