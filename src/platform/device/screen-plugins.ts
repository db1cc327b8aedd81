/*
 * Declares the tokens for plugins that govern the screen around the page: keyboard, status bar,
 * splash screen, safe area and sleep. The first three are imported from their packages with the
 * first call, and the other two are registered with the native shell. Of those two, just the safe
 * area has a web version.
 */
import { devicePlugin, type PluginEvents, shellPlugin } from './device-plugin';

export interface KeyboardEvents {
  keyboardWillShow: { keyboardHeight: number };
  keyboardDidShow: { keyboardHeight: number };
  keyboardWillHide: void;
  keyboardDidHide: void;
}

export interface KeyboardPlugin extends PluginEvents<KeyboardEvents> {
  show(): Promise<void>;
  hide(): Promise<void>;
  setAccessoryBarVisible(options: { isVisible: boolean }): Promise<void>;
  setScroll(options: { isDisabled: boolean }): Promise<void>;
  setStyle(options: { style: 'DARK' | 'LIGHT' | 'DEFAULT' }): Promise<void>;
  setResizeMode(options: { mode: 'body' | 'ionic' | 'native' | 'none' }): Promise<void>;
}

export const KEYBOARD_PLUGIN = devicePlugin<KeyboardPlugin>(
  'Keyboard',
  () => import('@capacitor/keyboard'),
);

export interface StatusBarPlugin {
  /**
   * The style names the background, not the text: 'DARK' gives light text for a dark bar.
   */
  setStyle(options: { style: 'DARK' | 'LIGHT' | 'DEFAULT' }): Promise<void>;
  setBackgroundColor(options: { color: string }): Promise<void>;
  setOverlaysWebView(options: { overlay: boolean }): Promise<void>;
  hide(options?: { animation: 'NONE' | 'SLIDE' | 'FADE' }): Promise<void>;
  getInfo(): Promise<{ visible: boolean }>;
}

export const STATUS_BAR_PLUGIN = devicePlugin<StatusBarPlugin>(
  'StatusBar',
  () => import('@capacitor/status-bar'),
);

export interface SplashScreenPlugin {
  hide(): Promise<void>;
}

export const SPLASH_SCREEN_PLUGIN = devicePlugin<SplashScreenPlugin>(
  'SplashScreen',
  () => import('@capacitor/splash-screen'),
);

/**
 * The keys become the ends of CSS variable names in `SafeAreaController`: `top` sets
 * `--safe-area-inset-top`. Renaming one here would break the styles.
 */
export type SafeAreaInsets = Record<'top' | 'bottom' | 'left' | 'right', number>;

export interface SafeAreaPlugin extends PluginEvents<{ safeAreaInsetChanged: SafeAreaInsets }> {
  getSafeAreaInsets(): Promise<{ insets: SafeAreaInsets }>;
  /**
   * Resolves without the insets. In the web version they arrive through `safeAreaInsetChanged`, so
   * listen before calling.
   */
  refresh(): Promise<void>;
}

export const SAFE_AREA_PLUGIN = shellPlugin<SafeAreaPlugin>('SafeArea', async () => {
  const { SafeAreaWeb } = await import('./safe-area-web');
  // The base class names its events by any text; ours has just the one.
  return new SafeAreaWeb() as SafeAreaPlugin;
});

export interface KeepAwakePlugin {
  keepAwake(): Promise<void>;
  allowSleep(): Promise<void>;
}

/**
 * Without a web version both calls reject in a browser, so callers must expect that.
 */
export const KEEP_AWAKE_PLUGIN = shellPlugin<KeepAwakePlugin>('KeepAwake');
