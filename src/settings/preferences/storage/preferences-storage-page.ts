/*
 * Lets the user choose for each feature which images are cached, shows the room they take and
 * clears them. The rows join the fixed list of features with the modes kept by the user service.
 * Size figures come from the image service's stats stream, for which the constructor requests a
 * count, while the quota is loaded separately. A return to the app checks the storage permission
 * anew.
 */
import { Component, computed, inject, resource, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { map, timer } from 'rxjs';
import {
  IMAGE_CACHE_MODES,
  ImageCacheService,
  PlatformService,
  StorageService,
  UserService,
} from '#core';
import { FILESYSTEM_PLUGIN, NATIVE_SETTINGS_PLUGIN, signalOf } from '#platform';
import {
  ChoiceRowComponent,
  DebouncedClickDirective,
  NotificationBlockComponent,
  PromptsService,
  ToggleRowComponent,
} from '#ui';
import { StorageQuotaComponent } from '../../storage-quota-component';
import { DeviceNoticeComponent } from '../device-notice-component';
import { PreferencesFrameComponent } from '../preferences-frame-component';
import { IMAGE_CACHE_FEATURES } from './image-cache-features';

/** Time for the recount, so that an earlier size doesn't flash up. */
const SIZE_DELAY_MS = 1500;

/** Which images stay on the device, and how much room they take. */
@Component({
  selector: 'app-preferences-storage',
  imports: [
    ChoiceRowComponent,
    DebouncedClickDirective,
    DeviceNoticeComponent,
    IonButton,
    IonIcon,
    NotificationBlockComponent,
    PreferencesFrameComponent,
    StorageQuotaComponent,
    ToggleRowComponent,
  ],
  templateUrl: './preferences-storage-page.html',
  styleUrl: '../preferences-page.css',
  styles: `
    .size {
      color: var(--q-text-2);
      font-size: var(--q-type-control);
    }
    .on {
      --choice-color: var(--q-lamp-text);
    }
    ion-button {
      min-height: var(--q-control-touch);
      margin: var(--q-3);
    }
    app-storage-quota {
      margin: var(--q-2) var(--q-4) var(--q-4);
    }
  `,
})
export class PreferencesStoragePage {
  private readonly files = inject(FILESYSTEM_PLUGIN);
  private readonly images = inject(ImageCacheService);
  private readonly nativeSettings = inject(NATIVE_SETTINGS_PLUGIN);
  private readonly platform = inject(PlatformService);
  private readonly prompts = inject(PromptsService);
  private readonly storage = inject(StorageService);
  private readonly stats = signalOf(this.images.stats$);
  protected readonly users = inject(UserService);

  /**
   * Each row holds its own signal, so a changed mode reaches its row without the list being
   * rebuilt.
   */
  protected readonly rows = IMAGE_CACHE_FEATURES.map((row) => ({
    ...row,
    mode: signalOf(this.users.query.selectImageCacheFeatureMode$(row.feature)),
  }));
  protected readonly modes = IMAGE_CACHE_MODES;
  protected readonly modeText = (mode: string) => mode.toUpperCase();
  protected readonly hasImages = computed(() => this.stats().size > 0);
  /**
   * A negative size reads as 0.00, in line with `hasImages`, which treats it as empty. For
   * example, 1572864 bytes read as 1.50.
   */
  protected readonly megabytes = computed(() =>
    (Math.max(0, this.stats().size) / 1024 ** 2).toFixed(2),
  );
  /**
   * Undefined, and so false-like, until the timer fires once; from then on true. It counts from
   * the page's creation and doesn't watch whether the recount is done.
   */
  protected readonly showsSize = toSignal(timer(SIZE_DELAY_MS).pipe(map(() => true)));
  /**
   * Having no parameters, the loader runs once by itself; a fresh status takes a `reload()`.
   */
  protected readonly quota = resource({ loader: () => this.storage.getStatus() });
  /**
   * Taken as granted until `refreshState` has asked the system.
   */
  protected readonly permissionGranted = signal(true);
  /**
   * `openSettings` names a screen for Android and for iOS only, so the desktop shell is left out.
   */
  protected readonly settingsSupported =
    this.platform.isNative() && !this.platform.isDesktopShell();
  protected readonly platformName = this.platform.getPlatformName();

  constructor() {
    addIcons({ trashOutline });
    // The promise is dropped because the figures are read from `stats$`.
    void this.images.getStats();
    // The user may have changed the permission in the system's settings meanwhile.
    // `takeUntilDestroyed` without an argument works only in an injection context such as this
    // constructor.
    this.platform.resume$.pipe(takeUntilDestroyed()).subscribe(() => void this.refreshState());
  }

  protected async clearImages(): Promise<void> {
    await this.prompts.doInSpinner(() => this.images.clear());
  }

  protected async openSettings(): Promise<void> {
    await this.nativeSettings.open({ optionAndroid: 'application_details', optionIOS: 'app' });
  }

  private async refreshState(): Promise<void> {
    const { publicStorage } = await this.files.checkPermissions();
    // Anything else counts as refused, even "prompt", where the user has yet to be asked.
    this.permissionGranted.set(publicStorage === 'granted');
  }
}
