import { type AfterViewInit, Directive, viewChild, viewChildren } from '@angular/core';
import { firstValueFrom, ReplaySubject, switchMap } from 'rxjs';
import { PortalContentComponent } from '#navigation';
import { Environment } from '#core';
import { debugLog } from '#util';
import { MASTER_DETAIL_DEBUG } from './detail-placement';
import { MasterDetailComponent } from './master-detail-component';

/**
 * The base of every page whose template has `qv-master-detail` as its root. Pages that were left
 * stay alive, so it sees to it that only the one on screen owns the detail outlet and shows its
 * portal contents. A page that overrides one of the hooks calls the base's.
 */
@Directive()
export abstract class MasterDetailPage implements AfterViewInit {
  /** The frame of the page that last began to enter. */
  static readonly active: { page: MasterDetailComponent | null } = { page: null };

  readonly masterDetail = viewChild(MasterDetailComponent);
  readonly portalContent = viewChildren(PortalContentComponent);

  private readonly publishedFrame = new ReplaySubject<MasterDetailComponent>(1);
  private isFramePublished = false;
  private isEnablingPrevented = false;

  readonly ready$ = this.publishedFrame.asObservable();
  readonly readyPromise = firstValueFrom(this.ready$);
  readonly narrow$ = this.ready$.pipe(switchMap((frame) => frame.isNarrow$));

  ngAfterViewInit(): void {
    const frame = this.masterDetail();
    if (!frame) return;
    this.isFramePublished = true;
    this.publishedFrame.next(frame);
  }

  ionViewWillEnter(): void {
    MasterDetailPage.active.page = this.masterDetail() ?? null;
  }

  ionViewDidEnter(): void {
    void this.readyPromise.then(() => this.enabled(true));
    const frame = this.masterDetail();
    if (frame && !this.isFramePublished && !Environment.production) {
      throw new Error(
        'MDC-P: MasterDetail was loaded but NOT ready as page entered. ' +
          `Does the page override ngAfterViewInit without calling the base? ${frame.name()}`,
      );
    }
  }

  ionViewWillLeave(): void {
    this.enabled(false);
  }

  ionViewDidLeave(): void {
    // Here so that pages can call the base of every hook alike.
  }

  ready(): Promise<MasterDetailComponent> {
    return this.readyPromise;
  }

  getCurrentActivePage(): MasterDetailComponent | null {
    return MasterDetailPage.active.page;
  }

  /** Keeps the frame disabled, for a page that is shown where it must not claim the outlet. */
  preventEnable(prevented = true): void {
    this.isEnablingPrevented = prevented;
    this.enabled(false);
  }

  enabled(enabled: boolean): void {
    const frame = this.masterDetail();
    if (frame?.isInitialized()) {
      const isOn = enabled && !this.isEnablingPrevented;
      debugLog(MASTER_DETAIL_DEBUG, 'MDC-P:')(isOn ? 'enables' : 'disables', frame._id);
      for (const portal of this.portalContent()) portal.suspend(!isOn);
      frame.setEnabled(isOn);
    } else if (!this.isEnablingPrevented) {
      console.error(
        'MDC-P: Master detail was not initialized when it was supposed to be enabled. ' +
          "Is it the page's root element, outside any condition, and has change detection run?",
        frame,
        new Error().stack,
      );
    }
  }
}
