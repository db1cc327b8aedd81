import { WebPlugin } from '@capacitor/core';
import type { SafeAreaInsets } from './screen-plugins';

function inset(side: keyof SafeAreaInsets): number {
  return parseInt(document.documentElement.style.getPropertyValue(`--safe-area-inset-${side}`), 10);
}

/** Outside the native shells, the insets are those that stood on the root element at first use. */
export class SafeAreaWeb extends WebPlugin {
  private readonly insets: SafeAreaInsets = {
    top: inset('top'),
    bottom: inset('bottom'),
    left: inset('left'),
    right: inset('right'),
  };

  async getSafeAreaInsets(): Promise<{ insets: SafeAreaInsets }> {
    return { insets: this.insets };
  }

  async refresh(): Promise<void> {
    this.notifyListeners('safeAreaInsetChanged', this.insets);
  }
}
