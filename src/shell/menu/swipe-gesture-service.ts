import { inject, Service } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { BehaviorSubject, combineLatest, map } from 'rxjs';
import { AppConstants } from '#core';
import { shareDistinct } from '#util';

/** Decides whether a swipe goes back and the start menu pushes the page, as is usual on iOS. */
@Service()
export class SwipeGestureService {
  private readonly platform = inject(Platform);
  private readonly supported = new BehaviorSubject(false);
  private readonly enabled = new BehaviorSubject(true);

  readonly swipeGesture$ = combineLatest([this.supported, this.enabled]).pipe(
    map(([supported, enabled]) => supported && enabled),
    shareDistinct(),
  );

  async init(): Promise<void> {
    await this.platform.ready();
    this.supported.next(AppConstants.SWIPE_GESTURE);
  }

  /** Pages with swipes of their own turn ours off while they are open. */
  enable(enabled = true): void {
    this.enabled.next(enabled);
  }
}
