/*
 * Decides whether a request goes to one of our back ends, by comparing parsed URLs rather than
 * text. The addresses come from `SERVICE_ADDRESSES` and from `setIntercept`, and one match is
 * enough.
 */
import { DOCUMENT, inject, Service } from '@angular/core';
import { SERVICE_ADDRESSES } from '../api';

export interface RequestSelector {
  handles(request: { url: string }): boolean;
}

/** Selects the requests for a URL and for the paths below it, and no look-alike. */
export class AddressSelector implements RequestSelector {
  constructor(
    readonly address: string,
    private readonly pageUrl = document.baseURI,
  ) {}

  handles(request: { url: string }): boolean {
    // An empty address would resolve to the page's own URL and select the page's own requests.
    if (!this.address.trim()) return false;
    try {
      const own = new URL(this.address, this.pageUrl);
      const asked = new URL(request.url, this.pageUrl);
      // Both paths end in a slash before they are compared: `/v1` selects `/v1/users` but not
      // `/v10/users`.
      return (
        asked.protocol === own.protocol &&
        asked.host === own.host &&
        `${asked.pathname}/`.startsWith(own.pathname.replace(/\/?$/, '/'))
      );
    } catch {
      return false;
    }
  }
}

/** Decides which requests may carry the sign-in token. */
@Service()
export class HttpInterceptConfig {
  private readonly document = inject(DOCUMENT);
  private readonly serviceAddresses = inject(SERVICE_ADDRESSES);
  private readonly selectors = new Map<string, RequestSelector>();

  setIntercept(address: string, selector: RequestSelector = this.selectorOf(address)): void {
    this.selectors.set(address, selector);
  }

  shouldIntercept(request: { url: string } | null | undefined): boolean {
    if (!request) return false;
    // Read anew for each request, because an area lists its address only when that is first
    // injected.
    const ours = [...new Set(this.serviceAddresses)].map((address) => this.selectorOf(address));
    return [...this.selectors.values(), ...ours].some((selector) => selector.handles(request));
  }

  private selectorOf(address: string): RequestSelector {
    return new AddressSelector(address, this.document.baseURI);
  }
}
