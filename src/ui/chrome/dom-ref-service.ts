/*
 * Hands out the browser's globals, so that callers needn't check the platform first.
 */
import { isPlatformBrowser } from '@angular/common';
import { inject, PLATFORM_ID, Service } from '@angular/core';

/**
 * Only the listed properties exist: reading `body` works, calling a DOM method does not.
 */
const NO_DOCUMENT = { body: {}, documentElement: {} } as Document;
const NO_WINDOW = { document: NO_DOCUMENT, navigator: {} } as Window;

/** The window and the document, or harmless substitutes outside a browser. */
@Service()
export class DomRefService {
  private readonly inBrowser = isPlatformBrowser(inject(PLATFORM_ID));

  getNativeWindow(): Window {
    return this.inBrowser ? window : NO_WINDOW;
  }

  getNativeDocument(): Document {
    return this.inBrowser ? document : NO_DOCUMENT;
  }
}
