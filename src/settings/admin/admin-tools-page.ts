import { Component, ErrorHandler, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircle, checkmarkCircle, close, send } from 'ionicons/icons';
import { filter, from } from 'rxjs';
import { AccessService, ImageCacheService, StorageService } from '#core';
import { type CanComponentDeactivate, NamedOutletService } from '#navigation';
import {
  COLUMN_SIZES,
  type ColumnSize,
  ColumnSizeService,
  TemplateDetailComponent,
} from '#shell/frame';
import { MenuService } from '#shell/menu';
import {
  ChoiceComponent,
  DebouncedClickDirective,
  SearchBarComponent,
  SegmentBarComponent,
  SegmentManagerService,
  TooltipDirective,
} from '#ui';
import { DomEvents } from '#util';
import { CacheActions } from './actions/cache-actions';
import { NoticeActions } from './actions/notice-actions';
import { UserActions } from './actions/user-actions';
import { AdminForms } from './admin-forms';
import { AdminToolsService } from './admin-tools-service';
import { AdminCacheClient } from './clients/admin-cache-client';
import { CacheSegmentComponent } from './segments/cache-segment-component';
import { DebugSegmentComponent } from './segments/debug-segment-component';
import { NotifySegmentComponent } from './segments/notify-segment-component';
import { watchHealth } from './watch-health';

/** The operator's screen in the tools outlet: help a user, send notices, clear the server's caches. */
@Component({
  selector: 'app-admin-tools',
  imports: [
    CacheSegmentComponent,
    ChoiceComponent,
    DebouncedClickDirective,
    DebugSegmentComponent,
    IonButton,
    IonIcon,
    NotifySegmentComponent,
    SearchBarComponent,
    SegmentBarComponent,
    TemplateDetailComponent,
    TooltipDirective,
  ],
  providers: [AdminForms, CacheActions, NoticeActions, SegmentManagerService, UserActions],
  templateUrl: './admin-tools-page.html',
  styleUrl: './admin-tools-page.css',
  host: { '(keydown.escape)': 'onKeydownHandler($event)' },
})
export class AdminToolsPage implements CanComponentDeactivate {
  protected readonly tools = inject(AdminToolsService);
  protected readonly forms = inject(AdminForms);
  protected readonly notices = inject(NoticeActions);
  protected readonly segments = inject(SegmentManagerService);
  protected readonly columns = inject(ColumnSizeService);
  private readonly caches = inject(CacheActions);
  private readonly client = inject(AdminCacheClient);
  private readonly menus = inject(MenuService);
  private readonly outlets = inject(NamedOutletService);
  private readonly errors = inject(ErrorHandler);

  readonly healthy$ = watchHealth(() => this.client.healthy());
  readonly quota$ = from(
    inject(StorageService)
      .getStatus()
      .catch(() => null),
  );

  protected readonly healthy = toSignal(this.healthy$, { requireSync: true });
  protected readonly quota = toSignal(this.quota$);
  protected readonly columnSizes = COLUMN_SIZES;
  protected readonly closeTools = this.getCloseToolsFn();

  constructor() {
    addIcons({ alertCircle, checkmarkCircle, close, send });
    if (!inject(AccessService).isRole('admin')) void this.outlets.close({ outlet: 'tools' });
    void this.menus.swipeGesture(false, 'tools');
    this.inBackground(inject(ImageCacheService).getStats());
    this.linkSegments();
  }

  updateColumnSize(columnSize: ColumnSize): void {
    this.columns.store$.update({ columnSize });
  }

  async dismiss(): Promise<void> {
    await this.menus.close('tools');
    await this.outlets.close({ outlet: 'tools' });
  }

  getCloseToolsFn(): () => Promise<void> {
    return () => this.dismiss();
  }

  onKeydownHandler(event: Event): void {
    DomEvents.stopPropagation(event);
    void this.dismiss();
  }

  canDeactivate(): boolean {
    void this.menus.swipeGesture(true, 'tools');
    return true;
  }

  /** The state comes first, so that the page opens on the segment on which it was left. */
  private linkSegments(): void {
    const segment$ = this.tools.segment$.pipe(takeUntilDestroyed());
    this.segments.allow(['debug', 'notify', 'cache']);
    segment$.subscribe((segment) => this.segments.set(segment));
    this.segments.current$
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe((segment) => this.tools.updateSegment(segment));
    segment$
      .pipe(filter((segment) => segment === 'cache'))
      .subscribe(() => this.inBackground(this.caches.refreshCacheGroups()));
  }

  private inBackground(work: Promise<unknown>): void {
    work.catch((error: unknown) => this.errors.handleError(error));
  }
}
