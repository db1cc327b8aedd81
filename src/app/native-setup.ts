/*
 * Runs a series of native calls one after another: the status bar style first, then more status
 * bar steps on Android or keyboard steps on iOS. They go through `attempt`, so a rejected call is
 * dropped and the next one still runs. On Android a repeating check then hides the bar again
 * whenever it is found visible. The subscriptions last as long as the injector behind
 * `DestroyRef`, and a second call of `run` would add a second set of them.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { delay, filter, interval, mergeMap } from 'rxjs';
import { PlatformService } from '#core';
import { KEYBOARD_PLUGIN, SafeAreaController, STATUS_BAR_PLUGIN } from '#platform';

/**
 * Both the time between two checks and the wait before hiding. A bar shown just after the check at
 * 3 s is found at 6 s and hidden at 9 s.
 */
const STATUS_BAR_TIME = 3000;

/** A shell may lack any of these functions, and none is worth more than a try. */
async function attempt(...steps: (() => Promise<unknown>)[]): Promise<void> {
  // Steps are passed as functions so that one starts only when the one before has settled.
  for (const step of steps) await step().catch(() => undefined);
}

/** Sets the status bar and the keyboard up in the native shells. */
@Service()
export class NativeSetup {
  private readonly platform = inject(PlatformService);
  private readonly statusBar = inject(STATUS_BAR_PLUGIN);
  private readonly keyboard = inject(KEYBOARD_PLUGIN);
  private readonly safeArea = inject(SafeAreaController);
  private readonly life = inject(DestroyRef);

  async run(): Promise<void> {
    const { resume$, suspend$ } = this.platform;
    resume$.pipe(takeUntilDestroyed(this.life)).subscribe(() => console.log('App Resumed'));
    suspend$.pipe(takeUntilDestroyed(this.life)).subscribe(() => console.log('App Paused'));

    await attempt(() => this.statusBar.setStyle({ style: 'DARK' }));
    if (this.platform.is('android')) await this.setUpAndroidStatusBar();
    if (this.platform.is('ios')) await this.setUpIosKeyboard();
  }

  /**
   * In the repeated check a failed `getInfo` counts as a hidden bar, because an error let through
   * would end the interval for good.
   */
  private async setUpAndroidStatusBar(): Promise<void> {
    const hide = () => this.statusBar.hide({ animation: 'FADE' });
    await attempt(
      hide,
      () => this.statusBar.setOverlaysWebView({ overlay: true }),
      () => this.safeArea.load(),
      () => this.statusBar.setBackgroundColor({ color: this.platform.getVar('--q-page').trim() }),
    );
    // A swipe from the top brings the bar back, and the system leaves it there.
    interval(STATUS_BAR_TIME)
      .pipe(
        mergeMap(() => this.statusBar.getInfo().catch(() => ({ visible: false }))),
        filter(({ visible }) => visible),
        delay(STATUS_BAR_TIME),
        takeUntilDestroyed(this.life),
      )
      .subscribe(() => void attempt(hide));
  }

  private setUpIosKeyboard(): Promise<void> {
    return attempt(
      () => this.keyboard.setAccessoryBarVisible({ isVisible: false }),
      () => this.keyboard.setScroll({ isDisabled: true }),
      () => this.keyboard.setStyle({ style: 'DARK' }),
      () => this.keyboard.setResizeMode({ mode: 'none' }),
    );
  }
}
