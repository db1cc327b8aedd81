import {
  type AfterViewInit,
  booleanAttribute,
  Directive,
  ErrorHandler,
  inject,
  input,
  type OnDestroy,
} from '@angular/core';
import { DomController } from '@ionic/angular/dom-controller';
import { PlatformService } from '#core';
import { PlaceMemory } from '#navigation';
import { Timer } from '#util';
import { hostElement, whenElementReady } from '../events';
import { CONTENT_SCROLL_STYLES, type ContentScrollStyleName } from './content-scroll-styles';
import { cssPath } from './css-path';
import { ScrollLock } from './scroll-lock';

const RETRIES = 10;
const RETRY_MS = 15;

/** Gives a content element its scrollbars and puts it under the page's scroll lock. */
@Directive({ selector: 'ion-content' })
export class ContentElementDirective implements AfterViewInit, OnDestroy {
  static readonly locks = new Set<ContentElementDirective>();

  /** Read once; an unknown name means "default". */
  readonly scrollStyle = input<ContentScrollStyleName | (string & {}) | null | undefined>(
    'default',
  );
  readonly scrollStyleClass = input<string | readonly string[] | null>();
  readonly scrollStyleDef = input<Readonly<Record<string, string>> | null>();
  /** Lets every touch move inside this content pass the scroll lock. */
  readonly scrollable = input(false, { transform: booleanAttribute });
  readonly invisibleUntilStyled = input(true, { transform: booleanAttribute });

  private readonly host = hostElement();
  private readonly dom = inject(DomController);
  private readonly errors = inject(ErrorHandler);
  private readonly platform = inject(PlatformService);
  private readonly places = inject(PlaceMemory);
  private readonly scrollLock = inject(ScrollLock);
  private readonly lifetime = new AbortController();

  constructor() {
    ContentElementDirective.locks.add(this);
  }

  /** Makes every content element ignore the pointer, as while a side menu moves. */
  static disableContentScroll(): void {
    ContentElementDirective.setPointerEvents('none');
  }

  static enableContentScroll(): void {
    ContentElementDirective.setPointerEvents('');
  }

  private static setPointerEvents(value: string): void {
    for (const { dom, host } of ContentElementDirective.locks) {
      dom.write(() => (host.style.pointerEvents = value));
    }
  }

  ngAfterViewInit(): void {
    const hidden = this.invisibleUntilStyled();
    if (hidden) this.host.style.visibility = 'hidden';
    void this.findShadowRoot()
      .then((root) => root && this.applyStyle(root))
      .catch((error: unknown) => this.errors.handleError(error))
      .finally(() => hidden && this.host.style.removeProperty('visibility'));
  }

  ngOnDestroy(): void {
    ContentElementDirective.locks.delete(this);
    this.lifetime.abort();
  }

  /** Finds the shadow root; null when the element was removed before it was ready. */
  private async findShadowRoot(): Promise<ShadowRoot | null> {
    await whenElementReady(this.host);
    for (let attempt = 0; !this.lifetime.signal.aborted; attempt++) {
      if (this.host.shadowRoot) return this.host.shadowRoot;
      if (attempt === RETRIES) {
        throw new Error(
          `Element provided to ion-content directive does not have a shadow root: ${cssPath(this.host)}.`,
        );
      }
      await Timer.fn(() => undefined, RETRY_MS);
    }
    return null;
  }

  private applyStyle(root: ShadowRoot): void {
    const name = this.scrollStyle() ?? '';
    const known = Object.hasOwn(CONTENT_SCROLL_STYLES, name);
    const style = CONTENT_SCROLL_STYLES[known ? (name as ContentScrollStyleName) : 'default'];
    root.append(Object.assign(document.createElement('style'), { textContent: style.stylesheet }));

    // Ahead of the check, since a page outside the document has no scrolling element yet.
    this.places.watchScrolling(root);
    const scroll = root.querySelector<HTMLElement>('main, .inner-scroll');
    if (!scroll) return;
    const { signal } = this.lifetime;
    signal.addEventListener('abort', this.scrollLock.register(scroll, this.scrollable));
    scroll.classList.add(...[this.scrollStyleClass() || []].flat());
    // A content that scrolls sideways too keeps Ionic's own rule.
    if (!scroll.classList.contains('scroll-x')) scroll.style.touchAction = 'pan-y pinch-zoom';
    for (const [property, value] of Object.entries({ ...style.styles, ...this.scrollStyleDef() })) {
      scroll.style.setProperty(property, value);
    }
    style
      .script?.({ content: this.host, scroll, root, isDesktop: this.platform.isDesktop(), signal })
      .catch((error: unknown) => {
        // Without ours, the system's scrollbar is better than none.
        for (const property of Object.keys(style.styles)) scroll.style.removeProperty(property);
        this.errors.handleError(error);
      });
  }
}
