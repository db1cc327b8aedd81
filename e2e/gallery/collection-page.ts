/*
 * Puts two injected services on the global `window` while the page is constructed, so that a
 * script in the browser can call them directly.
 */
import { Component, inject } from '@angular/core';
import { CollectionService, NeedsService } from '#collection/core';

export interface CollectionWindow {
  collection: CollectionService;
  needs: NeedsService;
}

/** Hands the collection's services to a benchmark. */
@Component({ template: '<h1>Collection</h1>' })
export default class CollectionPage {
  constructor() {
    const services = { collection: inject(CollectionService), needs: inject(NeedsService) };
    Object.assign(window, services satisfies CollectionWindow);
  }
}
