import { Directive, DOCUMENT, inject, type OnDestroy } from '@angular/core';
import { type Observable, Subject, takeUntil } from 'rxjs';
import { DesktopBridgeService } from '#core';

/**
 * The base of the pages that lie over the game. The main window starts on one of them and then
 * goes on, while Ionic keeps the page alive: so all that a page does ends when it is left.
 */
@Directive({ host: { class: 'click-through' } })
export abstract class TransparentPage implements OnDestroy {
  protected readonly bridge = inject(DesktopBridgeService);
  private readonly root = inject(DOCUMENT).documentElement;
  private readonly left = new Subject<void>();
  protected isShown = false;

  async ionViewWillEnter(): Promise<void> {
    this.isShown = true;
    await this.bridge.ready();
    if (!this.isShown || !this.bridge.isDesktopShell()) return;
    void this.bridge.setTransparencyClickthrough();
    await this.start();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.left.next();
    this.root.classList.remove('transparency-enabled');
  }

  ngOnDestroy(): void {
    if (this.isShown) this.ionViewWillLeave();
  }

  /** Called inside the desktop shell only. */
  protected abstract start(): void | Promise<void>;

  protected follow<T>(stream: Observable<T>, handle: (value: T) => void): void {
    stream.pipe(takeUntil(this.left)).subscribe(handle);
  }
}
