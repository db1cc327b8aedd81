import { booleanAttribute, computed, Directive, inject, input } from '@angular/core';
import {
  ActivatedRoute,
  isActive,
  type Params,
  type QueryParamsHandling,
  Router,
  type UrlTree,
} from '@angular/router';
import { type NamedOutletOptions, NamedOutletService } from './named-outlet-service';
import { type NamedOutlet, PATH_SUBSET, type RouteCommands } from './outlet-url';

function toCommands(value: unknown): RouteCommands {
  if (value == null) return [];
  return Array.isArray(value) ? value : [value];
}

/** What the two kinds of link into a named outlet have in common. */
@Directive()
export abstract class NamedLinkBase {
  readonly namedRouterLink = input([], { transform: toCommands });
  readonly outlet = input<NamedOutlet | null | undefined>('detail');
  readonly namedRouterLinkDisabled = input(false, { transform: booleanAttribute });
  /** "self" or "." for the route of the page that holds the link; otherwise the root. */
  readonly relativeTo = input<string>();
  readonly queryParams = input<Params | null>();
  readonly fragment = input<string>();
  readonly queryParamsHandling = input<QueryParamsHandling | null>();
  readonly preserveFragment = input(false, { transform: booleanAttribute });
  readonly skipLocationChange = input(false, { transform: booleanAttribute });
  readonly replaceUrl = input(false, { transform: booleanAttribute });
  readonly state = input<Record<string, unknown>>();

  protected readonly router = inject(Router);
  private readonly outlets = inject(NamedOutletService);
  private readonly route = inject(ActivatedRoute);

  readonly urlTree = computed<UrlTree>(() => {
    const options = this.options();
    // Most targets hold only the other outlets, so opening a card leaves a list's links as they are.
    if (options.relativeTo || options.queryParamsHandling || options.preserveFragment) {
      this.router.lastSuccessfulNavigation();
    } else {
      this.outlets.getSurroundings(options.outlet);
    }
    return this.outlets.createUrlTree(this.namedRouterLink(), options);
  });

  readonly isActive = computed(() => {
    return (
      this.namedRouterLink().length > 0 && isActive(this.urlTree(), this.router, PATH_SUBSET)()
    );
  });

  protected follow(event: Event, state?: Record<string, unknown>): void {
    event.preventDefault();
    void this.outlets.navigate(this.namedRouterLink(), { ...this.options(), state });
  }

  private options(): NamedOutletOptions {
    const isRelative = this.relativeTo() === 'self' || this.relativeTo() === '.';
    return {
      outlet: this.outlet(),
      relativeTo: isRelative ? this.route : undefined,
      queryParams: this.queryParams(),
      fragment: this.fragment(),
      queryParamsHandling: this.queryParamsHandling(),
      preserveFragment: this.preserveFragment(),
      skipLocationChange: this.skipLocationChange(),
      // Left open unless asked for, since the router decides it while history is off.
      replaceUrl: this.replaceUrl() || undefined,
    };
  }
}
