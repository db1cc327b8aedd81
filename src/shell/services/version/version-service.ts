/*
 * Gives out the build's version and time and the measures of the device, and shows the version in
 * an alert. The alert's Copy button writes all details to the clipboard as one line, and a notice
 * then tells whether that worked.
 */
import { inject, Service } from '@angular/core';
import {
  BUILD_VERSION,
  buildTimeOf,
  type BuildVersion,
  getCurrentHref,
  PlatformService,
  versionStringOf,
} from '#core';
import { CLIPBOARD_PLUGIN } from '#platform';
import { OverlayFactory, PromptsService } from '#ui';

/** Tells which build this is, and on what it runs. */
@Service()
export class VersionService {
  private readonly platform = inject(PlatformService);
  private readonly overlays = inject(OverlayFactory);
  private readonly prompts = inject(PromptsService);
  private readonly clipboard = inject(CLIPBOARD_PLUGIN);

  getVersion(): BuildVersion {
    return BUILD_VERSION;
  }

  getVersionString(): string {
    return versionStringOf(BUILD_VERSION);
  }

  getBuildTime(): Date {
    return buildTimeOf(BUILD_VERSION);
  }

  getDeviceInfo() {
    return {
      pixelRatio: this.platform.getDevicePixelRatio(),
      resolution: this.platform.getDeviceResolution(),
      safeArea: this.platform.getSafeArea(),
    };
  }

  /** Shows the version, with a button that copies it and the extras for a support request. */
  async showVersionAlert(extras: Readonly<Record<string, string>> = {}): Promise<void> {
    const B = this.getBuildTime().toISOString();
    const V = this.getVersionString();
    // `B`, `V` and `X` come after the extras, so an extra with the same key cannot replace them.
    // Sorting by key makes the text independent of the caller's order: { U: 'ada', P: 'ios' }
    // gives B, P, U, V, X.
    const details = Object.entries({ ...extras, B, V, X: JSON.stringify(this.getDeviceInfo()) })
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map((entry) => entry.join(':'))
      .join(', ');
    const alert = await this.overlays.alert({
      header: 'Quivane',
      message: `Version: ${V}, Built: ${B}`,
      buttons: [{ text: 'Copy', handler: () => void this.copy(details) }],
    });
    await alert.present();
  }

  private async copy(string: string): Promise<void> {
    // Both outcomes become a notice. A refused write therefore ends in a warning and not in a
    // rejected promise, which the button's handler would leave uncaught.
    const notice = await this.clipboard.write({ string, url: getCurrentHref() }).then(
      () => ({ message: 'Copied to clipboard.' }),
      () => ({ message: 'Failed to copy to clipboard.', color: 'warning' }),
    );
    await this.prompts.notifyMessage(notice);
  }
}
