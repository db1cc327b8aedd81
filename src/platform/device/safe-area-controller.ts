/*
 * Copies the insets that the safe-area plugin reports into CSS variables on the root element, once
 * at `load` and again with each change.
 */
import { DOCUMENT, inject, Service } from '@angular/core';
import { SAFE_AREA_PLUGIN, type SafeAreaInsets } from './screen-plugins';

/** Keeps the safe-area variables current where the web view doesn't report the insets itself. */
@Service()
export class SafeAreaController {
  private readonly plugin = inject(SAFE_AREA_PLUGIN);
  private readonly root = inject(DOCUMENT).documentElement;

  async load(): Promise<void> {
    // Listens before it reads, so that a change between the two steps is not missed.
    await this.plugin.addListener('safeAreaInsetChanged', (insets) => this.apply(insets));
    this.apply((await this.plugin.getSafeAreaInsets()).insets);
  }

  private apply(insets: SafeAreaInsets): void {
    for (const [side, size] of Object.entries(insets)) {
      // `SafeAreaWeb` gives NaN for a side whose variable isn't set; writing "NaNpx" would be no
      // valid length.
      if (!Number.isFinite(size)) continue;
      this.root.style.setProperty(`--safe-area-inset-${side}`, `${size}px`);
      this.root.style.setProperty(`--ion-safe-area-${side}`, `${size}px`);
    }
  }
}
