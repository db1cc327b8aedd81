/*
 * Keeps a real href on the anchor for the browser and takes over only the clicks that should
 * navigate within the app. Both uses rest on the link state inherited from NamedLinkBase.
 */
import { LocationStrategy } from '@angular/common';
import { computed, Directive, inject, input, isDevMode } from '@angular/core';
import { isPlainClick } from './is-plain-click';
import { NamedLinkBase } from './named-link-base';

/**
 * Runs only where a template binds the input, since the initial value skips the transform.
 */
function warnOfObsoleteInput(_value: unknown): void {
  if (isDevMode()) {
    console.warn('preserveQueryParams is deprecated, use queryParamsHandling instead.');
  }
}

/** An anchor that opens a route in a named outlet, and can also be opened in a new tab. */
@Directive({
  selector: 'a[namedRouterLink], area[namedRouterLink]',
  providers: [{ provide: NamedLinkBase, useExisting: NamedRouterLinkWithHref }],
  host: { '[attr.href]': 'href()', '[attr.target]': 'target()', '(click)': 'onClick($event)' },
})
export class NamedRouterLinkWithHref extends NamedLinkBase {
  readonly target = input<string>();
  /** @deprecated Has no effect: use `queryParamsHandling`. */
  readonly preserveQueryParams = input(undefined, { transform: warnOfObsoleteInput });

  private readonly location = inject(LocationStrategy);

  protected readonly href = computed(() =>
    this.location.prepareExternalUrl(this.router.serializeUrl(this.urlTree())),
  );

  protected onClick(event: Event): void {
    // A disabled link still has its href, so the browser must be stopped. Modified clicks and
    // other targets fall through to it.
    if (this.namedRouterLinkDisabled()) event.preventDefault();
    else if (isPlainClick(event) && (this.target() ?? '_self') === '_self') {
      this.follow(event, this.state());
    }
  }
}
