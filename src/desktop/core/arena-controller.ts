/*
 * Wraps the desktop shell's bridge in typed streams and commands for the overlay. The streams come
 * from the shell's channels, from its settings store and from the update service. The setters
 * write the same store keys that the setting streams read, and the commands are broadcast on a
 * channel once the bridge is ready. Two flags are stored negated, so their setter and their stream
 * both turn them round.
 */
import { inject, Service } from '@angular/core';
import { EMPTY, filter, map, type Observable, shareReplay } from 'rxjs';
import { DesktopBridgeService } from '#core';
import { DesktopUpdates } from '#shell/services';
import type { ArenaLogEvent } from './tracker';

const DEFAULT_PERCENT = 80;

/**
 * Subscribers to one returned stream share a single subscription, and a late one gets the last
 * value at once. The source is released when the last of them leaves. Each method call builds a
 * new stream, so nothing is shared between calls.
 */
const shared = <T>(source: Observable<T>) =>
  source.pipe(shareReplay({ bufferSize: 1, refCount: true }));

/** The whole number at the start of a setting's value: "55.7" gives 55. */
export function percentOf(value: unknown, fallback = DEFAULT_PERCENT): number {
  // String() takes numbers, text and undefined alike: undefined becomes "undefined", parses to NaN
  // and gives the fallback. Nothing is clamped, so "150" gives 150 and 0 stays 0.
  const percent = parseInt(String(value), 10);
  return Number.isNaN(percent) ? fallback : percent;
}

/** The overlay's channels and settings in the desktop shell. Outside the shell it does nothing. */
@Service()
export class ArenaController {
  private readonly bridge = inject(DesktopBridgeService);
  private readonly updates = inject(DesktopUpdates);

  onLogEventReceived(): Observable<ArenaLogEvent> {
    return shared(this.bridge.on<ArenaLogEvent>('mtga-event-received'));
  }

  onMainNavigation(): Observable<{ path: string }> {
    // Drops empty messages, because the subscriber destructures the path from the value.
    return shared(this.bridge.on<{ path: string }>('navigation').pipe(filter(Boolean)));
  }

  onUpdateAvailable(): Observable<unknown> {
    return this.updates.available$;
  }

  onUpdateDownloaded(): Observable<unknown> {
    return this.updates.downloaded$;
  }

  onUpdateProgress(): Observable<{ percent: number }> {
    return this.updates.progress$;
  }

  onOverlayPaused(): Observable<boolean | undefined> {
    return this.setting('mtga.overlayPaused');
  }

  onLogFileLocated(): Observable<string | undefined> {
    return this.setting('mtga.logFile');
  }

  onOverlayEnabledChanged(): Observable<boolean> {
    // A value that is not set is negated to true, so the overlay counts as enabled until the flag
    // says otherwise.
    return this.setting('mtga.overlayDisabled').pipe(map((disabled) => !disabled));
  }

  onOverlayOpacityChanged(): Observable<number | undefined> {
    return this.setting('mtga.overlayOpacity');
  }

  onOverlayZoomChanged(): Observable<number | undefined> {
    return this.setting('mtga.overlayZoom');
  }

  /** The shell stores this flag inverted, in spite of the key's name. */
  onRunOnStartupEnabledChanged(): Observable<boolean> {
    return this.setting('app.runOnStartup').pipe(map((disabled) => !disabled));
  }

  /** The largest size that the overlay's window may have. */
  onMaxBoundsChanged(): Observable<{ height?: number } | undefined> {
    return this.setting('app.maxBounds');
  }

  setOverlayEnabled(enabled: boolean): Promise<void> {
    return this.write('mtga.overlayDisabled', !enabled);
  }

  setOverlayOpacity(value: unknown): Promise<void> {
    return this.write('mtga.overlayOpacity', percentOf(value));
  }

  setOverlayZoom(value: unknown): Promise<void> {
    return this.write('mtga.overlayZoom', percentOf(value));
  }

  setRunOnStartupEnabled(enabled: boolean): Promise<void> {
    // Negated to match onRunOnStartupEnabledChanged. Changing only one of the two would turn the
    // user's choice round.
    return this.write('app.runOnStartup', !enabled);
  }

  async setPaused(paused: boolean): Promise<void> {
    // The other setters write at once and do nothing if there is no store; this one waits for the
    // bridge first.
    await this.bridge.ready();
    await this.write('mtga.overlayPaused', paused);
  }

  setLogFileLocation(path: string): Promise<void> {
    return this.command('mtga-logfile-path', path);
  }

  showOverlay(): Promise<void> {
    return this.command('mtga-show-overlay');
  }

  showRandomOverlayCards(): Promise<void> {
    return this.command('mtga-show-overlay-demo');
  }

  startOverlay(): Promise<void> {
    return this.command('mtga-start-overlay');
  }

  hideOverlay(): Promise<void> {
    return this.command('mtga-hide-overlay');
  }

  stopOverlay(): Promise<void> {
    return this.command('mtga-stop-overlay');
  }

  restartOverlay(): Promise<void> {
    return this.command('mtga-restart-overlay');
  }

  nextEvent(quantity = 1): Promise<void> {
    return this.command('mtga-overlay-next-event', { quantity });
  }

  private setting<T>(key: string): Observable<T> {
    // Without a store the stream completes without a value, so a subscriber can't count on a first
    // one.
    return shared(this.bridge.store()?.getObservable<T>(key) ?? EMPTY);
  }

  private async write(key: string, value: unknown): Promise<void> {
    await this.bridge.store()?.set(key, value);
  }

  /**
   * A command given during start-up waits for the bridge. One without an argument sends true.
   */
  private async command(channel: string, argument: unknown = true): Promise<void> {
    await this.bridge.ready();
    this.bridge.broadcast(channel, argument);
  }
}
