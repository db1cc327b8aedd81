/*
 * Tracks whether the bar is stuck and reports changes after a debounce. The detector's state and
 * `forceStuck` merge into `stuckNow`; an effect restarts the one timer when that changes, and
 * `report` stores and emits the state once the timer runs out. A flicker shorter than the wait is
 * therefore not reported, whereas `isStuck$` carries the state without the debounce.
 */
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  numberAttribute,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { PlatformService } from '#core';
import { ScopedTimer } from '../events';
import { STICKY_HEADER_IOS_DEBOUNCE, StickyHeaderComponent } from '../sticky';

/** The bar of buttons and search field above a list. Children go to `slot` "start", "end" or between. */
@Component({
  selector: 'qv-nav-filters',
  imports: [StickyHeaderComponent],
  templateUrl: './nav-filters-component.html',
  styleUrl: './nav-filters-component.css',
  host: { class: 'qv-nav-filters', '[class.qv-nav-filters--sticky]': 'sticky()' },
})
export class NavFiltersComponent {
  /** The default of the bar's buttons: icons without labels. */
  readonly condensed = input(true, { transform: booleanAttribute });
  /**
   * Milliseconds a new state must last before it is reported. On iOS this holds for sticking
   * alone.
   */
  readonly debounce = input(10, { transform: numberAttribute });
  readonly forceStuck = input(false, { transform: booleanAttribute });
  readonly lines = input(true, { transform: booleanAttribute });
  readonly side = input<'top' | 'bottom'>('top');
  readonly sticky = input(false, { transform: booleanAttribute });
  readonly background = input(true, { transform: booleanAttribute });

  readonly stickyChanged = output<boolean>();

  private readonly isIos = inject(PlatformService).is('ios');
  /**
   * Must be created during construction, because `ScopedTimer` calls `inject`.
   */
  private readonly timer = new ScopedTimer();
  private readonly detector = viewChild(StickyHeaderComponent);
  private readonly stuckNow = computed(() => !!this.detector()?.sticky() || this.forceStuck());
  /** Null until the first state has been reported. */
  protected readonly reported = signal<boolean | null>(null);

  readonly isStuck$ = toObservable(this.stuckNow);

  constructor() {
    effect(() => {
      const stuck = this.stuckNow();
      // Untracked, so that a change of `debounce` alone does not restart the timer.
      untracked(() => {
        const wait = this.isIos && !stuck ? STICKY_HEADER_IOS_DEBOUNCE : this.debounce();
        this.timer.start(wait, () => this.report(stuck));
      });
    });
  }

  private report(stuck: boolean): void {
    // A state that changed and came back within the wait ends here. The first report gets through,
    // as null equals neither boolean.
    if (stuck === this.reported()) return;
    this.reported.set(stuck);
    this.stickyChanged.emit(stuck);
  }
}
