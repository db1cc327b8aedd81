/*
 * Checks named outlets mostly by comparing the router's URL after each step with the expected one.
 * The service and the links work on the router that the tests navigate directly, so they react to
 * those navigations too. The modal cases use a stub whose dismissal the test settles itself, which
 * fixes the order of closing and navigating.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { routerAt } from '../testing/outlet-test-bed';
import { CanDeactivateGuard } from './can-deactivate-guard';
import { NamedOutletService } from './named-outlet-service';
import { NamedRouterLink } from './named-router-link';
import { NamedRouterLinkActive } from './named-router-link-active';
import { NamedRouterLinkWithHref } from './named-router-link-with-href';
import { urlTreeToCommands } from './outlet-url';

async function setUp(address: string) {
  const router = await routerAt(address);
  return { router, outlets: TestBed.inject(NamedOutletService) };
}

/**
 * The dismissal stays pending until the test calls resolve or reject, so other steps can run while
 * the modal is still leaving. The service calls nothing but dismiss on the element.
 */
function slowModal() {
  const { promise, resolve, reject } = Promise.withResolvers<boolean>();
  const dismiss = vi.fn(() => promise);
  return { element: { dismiss } as unknown as HTMLIonModalElement, dismiss, resolve, reject };
}

describe('NamedOutletService', () => {
  it('sets and clears one outlet and leaves the others', async () => {
    const { router, outlets } = await setUp('/decks/1(tools:tools/life)');
    // The second command is one segment despite its slash. The slash and the parentheses come out
    // encoded, as they would otherwise divide segments and outlets.
    await outlets.navigate(['cards', 'a/b (c)'], { queryParams: { s: 1 } });
    expect(router.url).toBe('/decks/1(detail:cards/a%2Fb%20%28c%29//tools:tools/life)?s=1');
    await outlets.navigate([], { outlet: 'tools', queryParamsHandling: 'preserve' });
    expect(router.url).toBe('/decks/1(detail:cards/a%2Fb%20%28c%29)?s=1');
  });

  it('follows a route by the start of its path, whatever the query', async () => {
    const { outlets } = await setUp('/decks(detail:cards/details/1)?segment=synergy');
    const seen: boolean[] = [];
    outlets.isRouteActive$(['cards', 'details']).subscribe((active) => seen.push(active));
    await outlets.navigate(['cards', 'movers']);
    // The first false comes from startWith, the true from updated$, which fires on subscription,
    // and the last false from the NavigationEnd of the move to movers.
    expect(seen).toEqual([false, true, false]);
  });

  it('shares a pending close within an outlet, but not between outlets', async () => {
    const { router, outlets } = await setUp(
      '/decks(detail:cards/1//tools:tools/life)?s=1&focus=true',
    );
    const modal = slowModal();
    outlets.setModalElement('detail', modal.element);
    const closing = outlets.close();
    expect(outlets.close()).toBe(closing);

    // The tools outlet has no modal, so this close finishes while the one for detail still waits.
    // It takes focus out of the query and keeps s=1.
    await outlets.close({ outlet: 'tools' });
    expect(router.url).toBe('/decks(detail:cards/1)?s=1');

    // A failed dismissal counts as done, so the outlet is still emptied. That close passes no
    // query handling, which is why s=1 goes as well.
    modal.reject(new Error('gone already'));
    await closing;
    expect(router.url).toBe('/decks');
    expect(modal.dismiss).toHaveBeenCalledOnce();
  });

  // Closing clears only the pages noted when close was called: the one shown and the one a running
  // navigation brings. So cards/2 is cleared if its navigation began before, but stays if it began
  // while the modal was leaving.
  it.each([
    ['while', '/decks(detail:cards/2)', '/decks(detail:cards/2)'],
    ['while', '/cards(detail:cards/1)', '/cards'],
    ['before', '/cards(detail:cards/1)', '/cards'],
    ['before', '/cards', '/cards'],
    ['before', '/decks(detail:cards/2)', '/decks'],
  ])(
    'keeps what a navigation brings that starts %s the modal leaves: %s',
    async (time, target, result) => {
      const { router, outlets } = await setUp('/decks(detail:cards/1)');
      const modal = slowModal();
      outlets.setModalElement('detail', modal.element);
      if (time === 'before') void router.navigateByUrl(target);
      const closing = outlets.close();
      // One microtask takes the service past its own first await, so dismiss has been called
      // before the navigation below starts.
      await Promise.resolve();
      if (time === 'while') void router.navigateByUrl(target);
      modal.resolve(true);
      await closing;
      expect(router.url).toBe(result);
    },
  );
});

describe('links into a named outlet', () => {
  @Component({
    imports: [NamedRouterLink, NamedRouterLinkActive, NamedRouterLinkWithHref],
    template: `
      <a namedRouterLinkActive="active" [namedRouterLink]="['cards', 1]">One</a>
      <div [namedRouterLink]="['cards', 2]" [namedRouterLinkDisabled]="disabled()">Two</div>
    `,
  })
  class Links {
    readonly disabled = signal(true);
  }

  async function draw() {
    const router = await routerAt('/decks');
    const fixture = TestBed.createComponent(Links);
    await fixture.whenStable();
    const root: HTMLElement = fixture.nativeElement;
    return { router, fixture, anchor: root.querySelector('a')!, box: root.querySelector('div')! };
  }

  it('keeps its URL current, and leaves modified clicks to the browser', async () => {
    const { router, fixture, anchor } = await draw();
    await router.navigateByUrl('/cards');
    await fixture.whenStable();
    expect(anchor.getAttribute('href')).toBe('/cards(detail:cards/1)');

    // Runs after the directive's own listener and keeps the test page from following the href.
    anchor.addEventListener('click', (event) => event.preventDefault());
    anchor.dispatchEvent(new MouseEvent('click', { ctrlKey: true, cancelable: true }));
    await fixture.whenStable();
    expect([router.url, anchor.className]).toEqual(['/cards', '']);

    anchor.click();
    await fixture.whenStable();
    expect([router.url, anchor.className]).toEqual(['/cards(detail:cards/1)', 'active']);
  });

  it('works nothing out anew while only its own outlet changes, but stops being active', async () => {
    const { router, fixture, anchor } = await draw();
    const link = fixture.debugElement.children[0]!.injector.get(NamedRouterLinkWithHref);
    await router.navigateByUrl('/decks(detail:cards/1)');
    await fixture.whenStable();
    const target = link.urlTree();
    await router.navigateByUrl('/decks(detail:cards/2)?s=list');
    await fixture.whenStable();
    // The same object is expected, not just an equal one. Without the detail page and the query,
    // both URLs leave '/decks' as the link's surroundings.
    expect(link.urlTree()).toBe(target);
    expect(anchor.className).toBe('');
  });

  it('works by keyboard on a plain element, unless disabled', async () => {
    const { router, fixture, box } = await draw();
    // The disabled round comes first because it expects the starting URL to be untouched.
    for (const [disabled, url] of [
      [true, '/decks'],
      [false, '/decks(detail:cards/2)'],
    ] as const) {
      fixture.componentInstance.disabled.set(disabled);
      await fixture.whenStable();
      // A dispatched key event causes no native click, so the navigation shows that the directive
      // made one itself.
      box.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
      await fixture.whenStable();
      expect(router.url).toBe(url);
    }
    expect(box.tabIndex).toBe(0);
  });
});

describe('URLs and routes', () => {
  it('turns a URL into commands that rebuild it', async () => {
    const router = await routerAt('/');
    const commands = urlTreeToCommands(router.parseUrl('decks/1(detail:cards/2)?q=x'));
    // The commands are '/' and a record of the outlets primary and detail; q=x is not among them.
    expect(router.createUrlTree(commands).toString()).toBe('/decks/1(detail:cards/2)');
  });

  it('lets a page be left only when it says so', async () => {
    const guard = new CanDeactivateGuard();
    expect(await guard.canDeactivate(null)).toBe(false);
    expect(await guard.canDeactivate({ canDeactivate: async () => 0 })).toBe(false);
    expect(await guard.canDeactivate({ canDeactivate: () => true })).toBe(true);
  });
});
