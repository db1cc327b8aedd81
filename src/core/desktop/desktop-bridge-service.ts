import { DestroyRef, DOCUMENT, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, EMPTY, firstValueFrom, interval, map, Observable, share, takeUntil } from 'rxjs';
import { DESKTOP_SHELL, type DesktopShell } from '#platform';
import { ScriptLoaderService } from '../runtime';
import { DesktopStore } from './desktop-store';

/** The envelope in which the shell carries a message to other windows and processes. */
export interface RebroadcastMessage {
  /** "mainwindow" or "workers"; absent for every window. */
  target?: string;
  channel: string;
  args: unknown[];
  /** The path of the sending page. */
  source: string;
}

const STATUS_INTERVAL_MS = 500;
const CLICK_THROUGH_SCRIPT = 'scripts/click-through.js';

/** The only link to the desktop shell. In every other build it is there, and does nothing. */
@Service()
export class DesktopBridgeService {
  private readonly connect = inject(DESKTOP_SHELL);
  private readonly scripts = inject(ScriptLoaderService);
  private readonly document = inject(DOCUMENT);
  private readonly destroyRef = inject(DestroyRef);
  private shell: DesktopShell | null = null;
  private defaultStore?: DesktopStore;
  private version?: string;
  private readonly started: Promise<void>;

  readonly isDesktopShell$ = defer(() => this.ready()).pipe(map(() => this.isDesktopShell()));

  constructor() {
    this.started = this.shakeHands().catch((error: unknown) =>
      console.error('The desktop bridge failed to start.', error),
    );
  }

  /** Resolves once the shell's log reader is ready, or at once outside the shell. Never fails. */
  ready(): Promise<void> {
    return this.started;
  }

  isDesktopShell(): boolean {
    return !!this.shell;
  }

  /** The version that the shell put into the page's URL. */
  getVersion(): string | undefined {
    return this.version;
  }

  getClientVersion(): string | undefined {
    return this.sendToMainSync('get-app-version');
  }

  /** The payload of every message on a channel. */
  on<T>(channel: string): Observable<T> {
    const { shell } = this;
    if (!shell) return EMPTY;
    return new Observable<T>((subscriber) =>
      shell.listen(channel, (payload) => subscriber.next(payload as T)),
    ).pipe(share());
  }

  broadcast(channel: string, ...args: unknown[]): void {
    this.rebroadcast({ channel, args });
  }

  send(target: string, channel: string, ...args: unknown[]): void {
    this.rebroadcast({ target, channel, args });
  }

  sendToMain(channel: string, ...args: unknown[]): void {
    this.shell?.send(channel, ...args);
  }

  sendToMainSync<T>(channel: string, ...args: unknown[]): T | undefined {
    return this.shell?.sendSync(channel, ...args) as T | undefined;
  }

  /**
   * A named store of the desktop shell, or its default store, which exists only inside that shell.
   */
  store(name: string): DesktopStore;
  store(name?: string): DesktopStore | undefined;
  store(name?: string): DesktopStore | undefined {
    return name ? new DesktopStore(this, name) : this.defaultStore;
  }

  /** Lets clicks on the transparent parts of this window reach whatever lies beneath it. */
  async setTransparencyClickthrough(): Promise<void> {
    this.document.documentElement.classList.add('transparency-enabled');
    await this.scripts.loadScripts(CLICK_THROUGH_SCRIPT);
  }

  private async shakeHands(): Promise<void> {
    this.shell = this.connect();
    if (!this.shell) return;
    this.defaultStore = new DesktopStore(this);
    const readerReady = firstValueFrom(this.on('mtga-reader-ready'));
    this.on('auto-update-notification')
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((notice) => console.log('AUTO-UPDATE:', notice));
    this.version = this.document.location.hash.replace(/^#/, '');
    console.log('DESKTOP APP VERSION:', this.version);
    interval(STATUS_INTERVAL_MS)
      .pipe(takeUntil(readerReady), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.broadcast('mtga-reader-status'));
    await readerReady;
  }

  private rebroadcast(message: Omit<RebroadcastMessage, 'source'>): void {
    this.sendToMain('global-rebroadcast', { ...message, source: this.document.location.pathname });
  }
}
