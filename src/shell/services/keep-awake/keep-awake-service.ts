import { DOCUMENT, ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, fromEvent } from 'rxjs';
import { PlatformService, PreferencesService } from '#core';
import { KEEP_AWAKE_PLUGIN, ScreenWakeLock } from '#platform';
import { TaskQueue } from '#util';

/** Keeps the screen on for pages that are watched more than they are touched. */
@Service()
export class KeepAwakeService {
  private readonly platform = inject(PlatformService);
  private readonly preferences = inject(PreferencesService);
  private readonly plugin = inject(KEEP_AWAKE_PLUGIN);
  private readonly wakeLock = inject(ScreenWakeLock);

  /** A request that was refused is not repeated with every tap. */
  private state: 'free' | 'kept' | 'refused' = 'free';
  private readonly queue = new TaskQueue();

  constructor() {
    const document = inject(DOCUMENT);
    const errors = inject(ErrorHandler);
    fromEvent(document, 'visibilitychange')
      .pipe(
        filter(() => document.visibilityState === 'visible'),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.inTurn(() => this.askAgain()).catch((error: unknown) => errors.handleError(error));
      });
  }

  /** True lets the device sleep again; false keeps the screen on. */
  enable(sleep = true): Promise<void> {
    return this.inTurn(() => (sleep ? this.allowSleep() : this.keepAwake()));
  }

  /** Whether the browser's wake lock is held. */
  isEnabled(): boolean {
    return this.wakeLock.isHeld();
  }

  /** Queues lock changes; otherwise a lock that is granted after its page has closed would stay. */
  private async inTurn(change: () => unknown): Promise<void> {
    await this.queue.run(change);
  }

  private async keepAwake(): Promise<void> {
    const { filters } = await firstValueFrom(this.preferences.preferences$);
    if (filters.general.preventSleepDisabled || this.state === 'refused') return;
    const isNative = this.platform.isNative();
    if (this.state === 'kept' && (isNative || this.wakeLock.isHeld())) return;
    this.state = 'refused';
    await (isNative ? this.plugin.keepAwake() : this.wakeLock.enable());
    this.state = 'kept';
  }

  /** A browser drops the lock of a hidden page, and refuses one that such a page asks for. */
  private async askAgain(): Promise<void> {
    if (this.state === 'free') return;
    if (this.state === 'refused' && !this.platform.isNative()) this.state = 'kept';
    await this.keepAwake();
  }

  private async allowSleep(): Promise<void> {
    if (this.state === 'free') return;
    this.state = 'free';
    await (this.platform.isNative() ? this.plugin.allowSleep() : this.wakeLock.disable());
  }
}
