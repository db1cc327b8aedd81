import { inject, Service } from '@angular/core';
import { devicePlugin } from './device-plugin';

export interface HapticsPlugin {
  vibrate(options: { duration: number }): Promise<void>;
}

export const HAPTICS_PLUGIN = devicePlugin<HapticsPlugin>(
  'Haptics',
  () => import('@capacitor/haptics'),
);

/** Vibrates the device. One that can't vibrate does nothing. */
@Service()
export class Haptics {
  private readonly plugin = inject(HAPTICS_PLUGIN);

  vibrate(duration: number): void {
    // Before the first touch a browser refuses, and logs an error.
    if ('vibrate' in navigator && navigator.userActivation?.hasBeenActive === false) return;
    this.plugin.vibrate({ duration }).catch(() => undefined);
  }
}
