import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { buildOutline, globeOutline, keyOutline, syncOutline, trashOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { ImageCacheService, PlatformService, type StorageStatus } from '#core';
import { signalOf } from '#platform';
import { AppUpdateService, LocationService, VersionService } from '#shell/services';
import { DebouncedClickDirective, MediaService, TextRowComponent, TooltipDirective } from '#ui';
import type { Nil } from '#util';
import { StorageQuotaComponent } from '../../storage-quota-component';
import { UserActions } from '../actions/user-actions';
import { AdminForms } from '../admin-forms';
import { AdminToolsService } from '../admin-tools-service';

const BYTES_IN_MB = 1024 ** 2;

/** A record's entries, sorted by key, each written as JSON. */
function rowsOf(record: object = {}): string[][] {
  return Object.entries(record)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map((entry) => entry.map((part: unknown) => JSON.stringify(part)));
}

/** Acts on a user's account, and shows facts about this device. */
@Component({
  selector: 'app-debug-segment',
  imports: [
    DebouncedClickDirective,
    IonBadge,
    IonButton,
    IonIcon,
    StorageQuotaComponent,
    TextRowComponent,
    TooltipDirective,
  ],
  templateUrl: './debug-segment-component.html',
  styleUrls: ['./segment.css', './debug-segment-component.css'],
})
export class DebugSegmentComponent {
  readonly quota = input<StorageStatus | Nil>();

  protected readonly actions = inject(UserActions);
  protected readonly forms = inject(AdminForms);
  protected readonly images = inject(ImageCacheService);
  private readonly tools = inject(AdminToolsService);
  private readonly location = inject(LocationService);
  private readonly version = inject(VersionService);

  protected readonly platforms = inject(PlatformService).platforms();
  protected readonly hasCodePush = inject(AppUpdateService).isCodePushSupported();
  protected readonly canAct = computed(() => !this.tools.working() && this.forms.debug().valid);

  protected readonly viewport = toSignal(
    inject(MediaService)
      .whenResized()
      .pipe(map(() => this.describeViewport())),
    { initialValue: this.describeViewport() },
  );

  private readonly imageStats = signalOf(this.images.stats$);
  protected readonly imageMegabytes = computed(() =>
    (Math.max(0, this.imageStats().size) / BYTES_IN_MB).toFixed(2),
  );

  private readonly position = toSignal(this.location.position$);
  private readonly meta = toSignal(this.location.meta$);
  protected readonly locationRows = computed(() => [this.position(), this.meta()].flatMap(rowsOf));

  constructor() {
    addIcons({ buildOutline, globeOutline, keyOutline, syncOutline, trashOutline });
  }

  protected refreshLocation(): void {
    void this.location.updateLocation({ force: true });
  }

  private describeViewport(): string {
    return JSON.stringify(this.version.getDeviceInfo(), null, 2);
  }
}
