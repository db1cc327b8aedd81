/*
 * Declares the tokens for plugins that reach beyond the page: the app's lifecycle, other apps, web
 * pages, the review prompt and the device settings. In most cases the injected object is the proxy
 * of `lazyPlugin`, so injecting loads nothing and the first call imports the plugin. The browser
 * token differs outside Capacitor, where it gives a ready `WebBrowser` that can act within the
 * tap.
 */
import { devicePlugin, type PluginEvents, shellPlugin, tapPlugin } from './device-plugin';
import { WebBrowser } from './web-browser';

export interface AppEvents {
  appUrlOpen: { url: string };
  appStateChange: { isActive: boolean };
  resume: void;
  pause: void;
}

export interface AppPlugin extends PluginEvents<AppEvents> {
  getLaunchUrl(): Promise<{ url: string } | undefined>;
  getInfo(): Promise<{ name: string; id: string; build: string; version: string }>;
  exitApp(): Promise<void>;
  minimizeApp(): Promise<void>;
}

/**
 * The name must equal the package's export, because `lazyPlugin` looks it up in the loaded module.
 * A wrong one shows only when a call rejects with "has no operation".
 */
export const APP_PLUGIN = devicePlugin<AppPlugin>('App', () => import('@capacitor/app'));

export interface AppLauncherPlugin {
  canOpenUrl(options: { url: string }): Promise<{ value: boolean }>;
  openUrl(options: { url: string }): Promise<{ completed: boolean }>;
}

export const APP_LAUNCHER_PLUGIN = devicePlugin<AppLauncherPlugin>(
  'AppLauncher',
  () => import('@capacitor/app-launcher'),
);

export interface BrowserOpenOptions {
  url: string;
  windowName?: string;
  toolbarColor?: string;
  presentationStyle?: 'fullscreen' | 'popover';
}

export interface BrowserPlugin extends PluginEvents<{
  /**
   * Not reported in a browser: `WebBrowser.addListener` drops its listener, so don't wait for this
   * event there.
   */
  browserFinished: void;
  browserPageLoaded: void;
}> {
  open(options: BrowserOpenOptions): Promise<void>;
  close(): Promise<void>;
}

export const BROWSER_PLUGIN = tapPlugin<BrowserPlugin>(
  'Browser',
  () => import('@capacitor/browser'),
  () => new WebBrowser(),
);

export interface InAppReviewPlugin {
  requestReview(): Promise<void>;
}

/**
 * Has no web version, so a call in a browser rejects and the caller must handle that.
 */
export const IN_APP_REVIEW_PLUGIN = shellPlugin<InAppReviewPlugin>('InAppReview');

/** Opens a screen of the device's own settings (`capacitor-native-settings`). */
export interface NativeSettingsPlugin {
  open(options: { optionAndroid: string; optionIOS: string }): Promise<unknown>;
}

export const NATIVE_SETTINGS_PLUGIN = shellPlugin<NativeSettingsPlugin>('NativeSettings');
