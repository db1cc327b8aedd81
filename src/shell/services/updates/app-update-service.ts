/*
 * Keeps one update state and feeds it from the desktop shell or from the service worker, not from
 * both. `init` waits for the bridge, picks the source, subscribes and runs a first check. The
 * public streams and the menu items are all derived from that state. An accepted update goes from
 * the question through activation and the saving of storage to the reload of the page.
 */
import { DestroyRef, ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { download, refreshOutline } from 'ionicons/icons';
import { BehaviorSubject, distinctUntilChanged, interval, map, type Observable } from 'rxjs';
import { type MenuItem, type MenuProvider, MenuService } from '#shell/menu';
import { RequestProgress } from '#navigation';
import { DesktopBridgeService, PlatformService, StorageService } from '#core';
import { OFFLINE_WORKER, type OfflineWorker, RELOAD_PAGE, type VersionEvent } from '#platform';
import { ignoreCancel, PromptsService } from '#ui';
import { allTrue, Time } from '#util';
import { developmentLog } from '../development-log';
import { DesktopUpdates } from './desktop-updates';

/** The outcome of an update check; `ERROR` where no service worker could be asked. */
export type SyncStatus = 'AWAITING_USER_ACTION' | 'UP_TO_DATE' | 'ERROR';

export interface ReloadOptions {
  /** Reloads without taking up a waiting version first. */
  hard?: boolean;
  message?: string;
}

const CHECK_EVERY_HOURS = 6;
const NEW_VERSION = 'A new version of Quivane is available. Please reload to update.';
const BROKEN_VERSION =
  'An update failed to download or install. Please reload now to try again, and contact support via "Feedback" in the app menu if the issue persists.';

const NO_UPDATE = { available: false, downloading: false, progress: 0, downloaded: false };
type UpdateState = typeof NO_UPDATE;

/** Learns of new versions, from the desktop shell or the service worker, and offers them. */
@Service()
export class AppUpdateService implements MenuProvider {
  private readonly worker = inject(OFFLINE_WORKER);
  private readonly reloadPage = inject(RELOAD_PAGE);
  private readonly bridge = inject(DesktopBridgeService);
  private readonly desktop = inject(DesktopUpdates);
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(StorageService);
  private readonly prompts = inject(PromptsService);
  private readonly progressBar = inject(RequestProgress);
  private readonly errors = inject(ErrorHandler);
  private readonly life = inject(DestroyRef);
  private readonly log = developmentLog('UPDATE:');
  private readonly state = new BehaviorSubject(NO_UPDATE);
  private started?: Promise<void>;
  private asking?: Promise<void>;

  readonly available$ = this.select('available');
  readonly downloading$ = this.select('downloading');
  /** The download's progress in percent. */
  readonly progress$ = this.select('progress');
  readonly downloaded$ = this.select('downloaded');

  /**
   * Has to stand below the streams and `state`: fields are set in order, and the menu items read
   * those streams while they are built.
   */
  private readonly items = this.createMenuItems();

  constructor() {
    addIcons({ download, refreshOutline });
    const registration = inject(MenuService).registerMenuProvider(this);
    this.life.onDestroy(() => registration.unsubscribe());
  }

  getMenuPriority(): number {
    return 0;
  }

  getMenuItems(): readonly MenuItem[] {
    return this.items;
  }

  init(): Promise<void> {
    // Later calls get the promise of the first, so nothing is subscribed to twice.
    return (this.started ??= this.start());
  }

  isCodePushSupported(): boolean {
    return false;
  }

  /** Shows no progress bar: it takes until the offline copy is complete, and nobody waits for it. */
  async checkForUpdate(): Promise<SyncStatus> {
    // Covers a missing worker as well as one that does not serve this page, so the caller gets an
    // answer at once.
    if (!this.worker?.isServing()) return 'ERROR';
    const found = await this.worker.checkForUpdate();
    this.log('New version found:', found);
    return found ? 'AWAITING_USER_ACTION' : 'UP_TO_DATE';
  }

  async activateUpdate(): Promise<void> {
    if (!this.worker) return;
    this.log('Activating.');
    // If the activation fails, the error goes to the caller and the page is not reloaded.
    await this.worker.activateUpdate();
    await this.reload();
  }

  /** Fails with `ActionCancelledError` when the user stays. Calls share an open question. */
  promptReload(options: ReloadOptions = {}): Promise<void> {
    // While a question is open, its own options count and those of a second caller are not used.
    // `finally` clears the field whether the user reloads or stays, so a later call asks anew.
    return (this.asking ??= this.askToReload(options).finally(() => (this.asking = undefined)));
  }

  private async start(): Promise<void> {
    await this.bridge.ready();
    // Whether the page runs in the desktop shell is asked only once the bridge is ready. In the
    // shell the worker's events are not followed.
    if (this.bridge.isDesktopShell()) this.followShell();
    else if (this.worker) this.followWorker(this.worker);
    this.follow(this.platform.resume$, () => this.checkForUpdate());
    // Comes after the subscriptions, so that events caused by this check find their listeners. If
    // it fails, the failure reaches the caller of `init`, while the repeated checks report theirs
    // through `follow`.
    await this.checkForUpdate();
  }

  private followShell(): void {
    // Ends the running bar. The first progress message starts the bar and later ones only move it.
    // Clearing this after the download lets the next download start a new one.
    let finishBar: (() => void) | undefined;
    this.follow(this.desktop.available$, () => this.change({ available: true }));
    this.follow(this.desktop.progress$, ({ percent }) => {
      finishBar ??= this.progressBar.start();
      this.progressBar.set(percent);
      this.change({ available: false, downloading: true, progress: percent });
    });
    this.follow(this.desktop.downloaded$, () => {
      finishBar?.();
      finishBar = undefined;
      this.progressBar.set(null);
      this.change({ downloading: false, progress: 0, downloaded: true });
    });
  }

  private followWorker(worker: OfflineWorker): void {
    this.follow(interval(CHECK_EVERY_HOURS * Time.HOUR), () => this.checkForUpdate());
    this.follow(worker.versionEvents$, (event) => this.onVersionEvent(event));
    this.follow(worker.unrecoverable$, () => {
      // `downloaded` is false to keep 'Update now' out of the menu, as that action would activate
      // a version first. The question below asks for a hard reload, which does not.
      this.change({ available: true, downloaded: false });
      return this.promptReload({ hard: true, message: BROKEN_VERSION }).catch(ignoreCancel);
    });
  }

  /**
   * Being async turns the error thrown below into a rejected promise, which `follow` passes to the
   * `ErrorHandler`. `follow` does not wait for one reaction before the next event, so an open
   * question holds nothing up.
   */
  private async onVersionEvent(event: VersionEvent): Promise<void> {
    this.log(event.type);
    switch (event.type) {
      case 'VERSION_DETECTED':
        return this.change({ available: true });
      case 'VERSION_READY':
        this.change({ available: true, downloaded: true });
        return this.promptReload().catch(ignoreCancel);
      case 'NO_NEW_VERSION_DETECTED':
        // The worker says so too when it has the newest version already and this page does not.
        return this.change({ available: this.state.value.downloaded });
      case 'VERSION_INSTALLATION_FAILED':
        throw Object.assign(new Error('Failed to install SW update.'), { data: event });
    }
  }

  private async askToReload({ hard, message }: ReloadOptions): Promise<void> {
    // Rejects when the user stays. Nothing below runs then, and the state goes on offering the
    // version in the menu.
    await this.prompts.verifyProceed({
      header: 'Reload required',
      subHeader: message || NEW_VERSION,
      proceedLabel: 'Reload',
    });
    this.change({ available: false, downloaded: false });
    await (hard ? this.reload() : this.activateUpdate());
  }

  private async reload(): Promise<void> {
    // Storage is written before the page goes away. A failed save is logged and does not stop the
    // reload.
    await this.storage.flush().catch(console.error);
    this.reloadPage();
  }

  /**
   * 'Update now' needs both flags, so a version that is found but not yet loaded is not offered.
   * The second item shows the progress only, and is disabled for that reason.
   */
  private createMenuItems(): MenuItem[] {
    const look = { slot: 'end', iconMode: 'md', iconClass: 'animate-pulse-out' } as const;
    return [
      {
        ...look,
        title: 'Update now',
        action: () => this.activateUpdate(),
        color: 'warning',
        icon: 'refresh-outline',
        when: allTrue(this.available$, this.downloaded$),
      },
      {
        ...look,
        title: this.progress$.pipe(map((percent) => `Updating ${Math.round(percent)}%`)),
        disabled: true,
        color: 'secondary',
        icon: 'download',
        when: this.downloading$,
      },
    ];
  }

  private select<Key extends keyof UpdateState>(key: Key): Observable<UpdateState[Key]> {
    return this.state.pipe(
      map((state) => state[key]),
      distinctUntilChanged(),
    );
  }

  /**
   * Publishes a copy with the given fields replaced, so the shared `NO_UPDATE` object is not
   * altered. Streams made by `select` stay quiet if their own field kept its value.
   */
  private change(change: Partial<UpdateState>): void {
    this.state.next({ ...this.state.value, ...change });
  }

  /** A reaction that fails is reported, and the stream is followed on. */
  private follow<T>(stream$: Observable<T>, react: (value: T) => unknown): void {
    stream$.pipe(takeUntilDestroyed(this.life)).subscribe((value) => {
      Promise.resolve(react(value)).catch((error: unknown) => this.errors.handleError(error));
    });
  }
}
