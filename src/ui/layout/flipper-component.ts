/*
 * Shows one of two projected faces and applies changes of its inputs one after another. A wanted
 * state that differs from the applied one goes into a queue, and the next change runs only when
 * the one before it has completed. The template and the public getters read the applied signals,
 * so they lag behind the inputs by the debounce time.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  numberAttribute,
  type OnChanges,
  signal,
  type SimpleChanges,
  type WritableSignal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { concatMap, type Observable, Subject, switchMap, tap, timer } from 'rxjs';
import { PlatformService } from '#core';

interface Change {
  state: WritableSignal<boolean>;
  value: boolean;
}

/** Turns between the children in its slots "front" and "back" like a card. */
@Component({
  selector: 'qv-flipper',
  template: `
    <div
      class="container"
      [class]="mode"
      [class.changing]="changing()"
      [class.flipped]="isFlipped()"
      [class.rotated]="isRotated()"
    >
      <div class="face front" [class.laid-over]="size() !== 'front'" [inert]="showsBack()">
        <ng-content select="[slot=front]" />
      </div>
      <div class="face back" [class.laid-over]="size() !== 'back'" [inert]="!showsBack()">
        <ng-content select="[slot=back]" /><span class="strut">&nbsp;</span>
      </div>
    </div>
  `,
  styleUrl: './flipper-component.css',
})
export class FlipperComponent implements OnChanges {
  readonly wantsFlipped = input(false, { alias: 'flipped', transform: booleanAttribute });
  readonly wantsRotated = input(false, { alias: 'rotated', transform: booleanAttribute });
  /** The face that gives the flipper its size. */
  readonly size = input<'front' | 'back'>('front');
  /** Milliseconds for the browser to prepare its layer before a turn begins. */
  readonly debounce = input(50, { transform: numberAttribute });

  protected readonly mode = inject(PlatformService).getMode();
  protected readonly changing = signal(false);
  protected readonly isFlipped = signal(false);
  protected readonly isRotated = signal(false);
  /**
   * The back is active only when flipped without being rotated; the other three combinations leave
   * the front active and make the back inert.
   */
  protected readonly showsBack = computed(() => this.isFlipped() && !this.isRotated());
  private readonly queue = new Subject<Change>();

  /**
   * Subscribing belongs here because takeUntilDestroyed without an argument needs an injection
   * context. It also cancels a change still waiting when the component is destroyed.
   */
  constructor() {
    this.queue
      .pipe(
        concatMap((change) => this.run(change)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** The applied state, which follows the input after a moment. */
  get flipped(): boolean {
    return this.isFlipped();
  }

  get rotated(): boolean {
    return this.isRotated();
  }

  ngOnChanges(changes: SimpleChanges): void {
    if (changes['wantsFlipped']) this.request(this.isFlipped, this.wantsFlipped());
    if (changes['wantsRotated']) this.request(this.isRotated, this.wantsRotated());
  }

  private request(state: WritableSignal<boolean>, value: boolean): void {
    if (state() !== value) this.queue.next({ state, value });
  }

  /**
   * Marks the container as changing, waits for the debounce, sets the state and removes the mark
   * in a later task. The stream has to complete, or concatMap would never start the next change.
   */
  private run({ state, value }: Change): Observable<unknown> {
    return timer(0).pipe(
      tap(() => this.changing.set(true)),
      switchMap(() => timer(this.debounce())),
      tap(() => state.set(value)),
      switchMap(() => timer(0)),
      tap(() => this.changing.set(false)),
    );
  }
}
