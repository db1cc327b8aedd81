/*
 * Answers questions about the device by combining Ionic's platform tags with what the browser's
 * navigator and media queries report. Keyboard streams are passed on from a shared keyboard
 * service, and the page's styles are left to a viewport service; this class decides which source
 * and which height apply. Methods that set up styles by platform await ready(), which opens the
 * storage and then waits for Ionic. Image addresses are built statically, so they need no
 * instance.
 */
import { DOCUMENT, inject, Service } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import type { Platforms } from '@ionic/core/components';
import { Environment } from '../config';
import { StorageService } from '../storage';
import { OnScreenKeyboard } from './on-screen-keyboard';
import { resizedUrl, type ResizeOptions } from './resized-url';
import { ViewportStyles } from './viewport-styles';

type MaybeAddress = string | null | undefined;

/** What browsers add to the standard navigator. */
type VendorNavigator = Navigator & {
  standalone?: boolean;
  fullscreen?: boolean;
  msMaxTouchPoints?: number;
  MaxTouchPoints?: number;
};

/** Answers where the application runs, and keeps the page in step with keyboard and viewport. */
@Service()
export class PlatformService {
  /**
   * Ends where the encoded source begins. The same prefix lets resizedUrl() recognise an address
   * that already goes through the proxy.
   */
  static readonly imageResizeURL = `${Environment.images.PROXY_URL}/?url=`;
  /**
   * Kept after the first reading and shared by all instances, so an image keeps one address even
   * if the ratio changes later.
   */
  private static pixelRatio?: number;

  private readonly ionic = inject(Platform);
  private readonly storage = inject(StorageService);
  private readonly keyboard = inject(OnScreenKeyboard);
  private readonly viewport = inject(ViewportStyles);
  private readonly document = inject(DOCUMENT);
  /**
   * A document without a view gives null here, and the global window steps in.
   */
  private readonly window = this.document.defaultView ?? window;
  private readonly navigator: VendorNavigator = this.window.navigator;
  private started?: Promise<void>;
  /**
   * This and the next field hold an answer after the first question; a false is kept as well,
   * since only undefined or null is worked out again.
   */
  private hover?: boolean;
  private touch?: boolean;

  /** A field that gains or loses focus sends null into these two, ahead of the keyboard. */
  readonly _keyboardWillShow$ = this.keyboard.willShow;
  readonly _keyboardWillHide$ = this.keyboard.willHide;
  /**
   * The public streams can be read but not sent into; only the two underscored subjects above
   * accept notices from outside.
   */
  readonly keyboardWillShow$ = this.keyboard.willShow.asObservable();
  readonly keyboardDidShow$ = this.keyboard.didShow.asObservable();
  readonly keyboardWillHide$ = this.keyboard.willHide.asObservable();
  readonly keyboardDidHide$ = this.keyboard.didHide.asObservable();
  readonly keyboardHeight$ = this.keyboard.height$;
  readonly keyboardHeightOpen$ = this.keyboard.heightOpen$;
  readonly keyboardIsOpen$ = this.keyboard.isOpen$;
  readonly keyboardIsActive$ = this.keyboard.isActive$;
  readonly resume$ = this.ionic.resume.asObservable();
  readonly suspend$ = this.ionic.pause.asObservable();

  /**
   * Lets templates reach the static method through an instance. It can be passed around freely,
   * because it names its class and does not use "this".
   */
  readonly getImage = PlatformService.getResizedURL;

  static getDPR(): number {
    return (PlatformService.pixelRatio ??= window.devicePixelRatio || 1);
  }

  /** The URL at which the image proxy serves an image; no source gives no URL. */
  static getResizedURL(source: string, options?: ResizeOptions): string;
  static getResizedURL(source: MaybeAddress, options?: ResizeOptions): MaybeAddress;
  static getResizedURL(source: MaybeAddress, options: ResizeOptions = {}): MaybeAddress {
    // Null, undefined and an empty text come back just as they were given.
    if (!source) return source;
    return resizedUrl(PlatformService.imageResizeURL, source, options, PlatformService.getDPR());
  }

  /** Resolves once the storage is open and Ionic is ready. */
  ready(): Promise<void> {
    // Every caller gets the same promise, so the start runs once.
    return (this.started ??= this.start());
  }

  platforms(): string[] {
    return this.ionic.platforms();
  }

  /** Whether every one of the tags is reported. */
  is(...tags: Platforms[]): boolean {
    // With no tags at all the answer is true, as every() holds for an empty list.
    return tags.every((tag) => this.ionic.is(tag));
  }

  height(): number {
    return this.ionic.height();
  }

  width(): number {
    return this.ionic.width();
  }

  isDesktop(): boolean {
    // Large phones can carry the desktop tag too, so "phablet" rules them out.
    return this.is('desktop') && !this.is('phablet');
  }

  isDesktopShell(): boolean {
    return this.is('electron');
  }

  /** Inside the desktop shell or a native shell. */
  isNative(): boolean {
    return this.isDesktopShell() || this.isAny('capacitor', 'cordova', 'hybrid');
  }

  /** A phone build that runs on a desktop computer. */
  isEmulated(): boolean {
    const onDevice = this.isAny('android', 'ios', 'ipad', 'tablet', 'mobile');
    // For example, "desktop" with "capacitor" is emulated, but adding "android" makes it a device.
    // The desktop shell is native and on a desktop as well, so it has to be excluded by name.
    return this.isDesktop() && this.isNative() && !onDevice && !this.isDesktopShell();
  }

  isInstalled(): boolean {
    return this.isNative() || this.isPwa();
  }

  isMobile(): boolean {
    return this.is('mobile');
  }

  isMobileWeb(): boolean {
    return this.is('mobileweb');
  }

  isPwa(): boolean {
    // The second half catches a mobile page that runs without browser controls although Ionic does
    // not report "pwa".
    return this.is('pwa') || (this.isMobileWeb() && this.isStandaloneWeb());
  }

  isStandaloneWeb(): boolean {
    // The navigator flags are not standard, so the display mode is asked as well; any one of the
    // four is enough.
    return (
      !!(this.navigator.standalone || this.navigator.fullscreen) ||
      this.matches('(display-mode: standalone)') ||
      this.matches('(display-mode: fullscreen)')
    );
  }

  isHover(): boolean {
    // Asks for the absence of "hover: none", so a browser that doesn't know the query counts as
    // able to hover.
    return (this.hover ??= !this.matches('(hover: none)'));
  }

  isTouch(): boolean {
    try {
      const { maxTouchPoints, msMaxTouchPoints, MaxTouchPoints } = this.navigator;
      // Any single sign is enough. A failure answers false but is not remembered, so the next call
      // tries again.
      return (this.touch ??=
        this.matches('(hover: none)') ||
        'ontouchstart' in this.window ||
        [maxTouchPoints, msMaxTouchPoints, MaxTouchPoints].some((points = 0) => points > 0));
    } catch {
      return false;
    }
  }

  /** Another maker's browser on iOS, which is Safari inside. */
  isSafariClone(): boolean {
    return this.isSafari() && /CriOS|FxiOS|OPiOS/.test(this.navigator.userAgent);
  }

  isSafari(): boolean {
    return !!this.navigator.vendor?.includes('Apple');
  }

  /** True in the native shells as well: add `!isNative()` to mean a plain browser. */
  isWeb(): boolean {
    // "pwa" with "mobile" is not web, while "android" with "capacitor" is, because it lacks the
    // "pwa" tag. The desktop shell never is.
    return (this.isAny('desktop', 'mobileweb') || !this.is('pwa')) && !this.isDesktopShell();
  }

  isClipboardSupported(): boolean {
    try {
      return !!this.navigator.clipboard || this.isAny('capacitor', 'hybrid');
    } catch {
      return false;
    }
  }

  isFullscreenSupported(): boolean {
    return this.isWeb() && !this.isNative();
  }

  getMode(): 'ios' | 'md' {
    return this.is('ios') ? 'ios' : 'md';
  }

  getPlatformName(): 'Android' | 'iOS' | 'Browser' {
    if (!this.isNative()) return 'Browser';
    // Within a shell, whatever lacks the "android" tag is called iOS, the desktop shell included.
    return this.is('android') ? 'Android' : 'iOS';
  }

  getVar(name: string, { element }: { element?: Element } = {}): string {
    // Reads the computed value, so inherited settings count. A variable that is not set gives an
    // empty text.
    const style = this.window.getComputedStyle(element ?? this.document.documentElement);
    return style.getPropertyValue(name);
  }

  getSafeArea(): Record<'top' | 'bottom' | 'left' | 'right', string> {
    // The value of a custom property can keep the spaces written around it, hence the trim.
    const inset = (side: string) => this.getVar(`--ion-safe-area-${side}`).trim();
    return {
      top: inset('top'),
      bottom: inset('bottom'),
      left: inset('left'),
      right: inset('right'),
    };
  }

  getDeviceResolution() {
    const { innerHeight, outerHeight, innerWidth, outerWidth } = this.window;
    return { innerHeight, outerHeight, innerWidth, outerWidth };
  }

  getDevicePixelRatio(): number {
    return PlatformService.getDPR();
  }

  getDomain(): string | null {
    // Pages without a host, such as those opened from a file, give null and not an empty text.
    return this.document.location.hostname.trim() || null;
  }

  async requestFullscreen(element?: Element | null, options?: FullscreenOptions): Promise<void> {
    // Elsewhere the call simply resolves. A missing element, or one without the method, is passed
    // over as well.
    if (!this.isFullscreenSupported()) return;
    // The caller's options come last, so they can override the hidden navigation.
    await element?.requestFullscreen?.({ navigationUI: 'hide', ...options });
  }

  /** Sets up the keyboard styles. The root component calls this and the next two methods once. */
  async initKeyboardStyles(): Promise<void> {
    // An installed web app hears the keyboard through Ionic, a native phone shell through the
    // plugin. A plain browser and the desktop shell follow neither.
    if (this.isPwa()) this.keyboard.followIonic();
    else if (this.isNative() && !this.isDesktopShell()) this.keyboard.followPlugin();
    await this.ready();
    // Only iOS knows the final height before the keyboard has finished opening.
    const height$ = this.is('ios') ? this.keyboardHeight$ : this.keyboardHeightOpen$;
    this.viewport.followKeyboard(height$, { statusBar: this.isMobileWeb() && this.isSafari() });
  }

  initDocumentScrollListener(): void {
    this.viewport.pinBody();
  }

  async initIosSafariResizeFixForPWA(): Promise<void> {
    // The tags are asked only after Ionic is ready.
    await this.ready();
    // Applies only to an iPhone page opened from the home screen, where Safari sets the standalone
    // flag.
    if (this.is('iphone') && this.navigator.standalone) this.viewport.refitAfterResize();
  }

  private async start(): Promise<void> {
    // One after the other: the storage is open before the wait for Ionic begins, and a failure
    // here rejects ready().
    await this.storage.ready();
    await this.ionic.ready();
    if (Environment.production || Environment.test) return;
    console.log('Platforms detected;', this.platforms().join(' - '));
  }

  private isAny(...tags: Platforms[]): boolean {
    // The counterpart of is(): one tag is enough, and no tags at all give false.
    return tags.some((tag) => this.is(tag));
  }

  private matches(query: string): boolean {
    return this.window.matchMedia(query).matches;
  }
}
