/*
 * Builds the fixed list of menu entries, most with a router target and some with a condition for
 * being offered. One helper derives the target from a page's path, and a shared fragment puts
 * entries for visitors in the end slot. Titles, targets and conditions may be streams, so the
 * array is built once and changes of sign-in or screen width arrive through them. The caller
 * supplies the action and condition of the quit entry.
 */
import { inject, InjectionToken, Injector } from '@angular/core';
import { addIcons } from 'ionicons';
import {
  book,
  gameController,
  logIn,
  logoBuffer,
  newspaper,
  person,
  podium,
  power,
  shieldCheckmarkSharp,
  star,
  trendingUp,
  trophy,
} from 'ionicons/icons';
import { combineLatest, map, type Observable } from 'rxjs';
import type { RouteCommands } from '#navigation';
import { AccessService, AuthService } from '#core';
import { MediaService } from '#ui';
import type { MenuItem } from './menu-item';

export interface AccountEntrance {
  login(): unknown;
  signup(): unknown;
}

/** The handlers of the menu entries "Log in" and "Sign up", which a higher area provides. */
export const ACCOUNT_ENTRANCE = new InjectionToken<AccountEntrance>('ACCOUNT_ENTRANCE');

/**
 * A null detail tells the router to empty that outlet, so the detail of the page before isn't
 * carried along: commandsTo('news') gives ['/', { outlets: { primary: ['news'], detail: null } }].
 */
function commandsTo(page: string, detail: RouteCommands | null = null): RouteCommands {
  return ['/', { outlets: { primary: [page], detail } }];
}

/** The application's own entries. Needs an injection context. */
export function mainMenuItems(quitting: { action(): unknown; when: Observable<boolean> }) {
  // Each icon is also registered under its dashed name, so gameController answers to
  // 'game-controller' below.
  addIcons({ book, gameController, logIn, logoBuffer, newspaper, person, podium, power });
  addIcons({ shieldCheckmarkSharp, star, trendingUp, trophy });

  const auth = inject(AuthService);
  const access = inject(AccessService);
  const injector = inject(Injector);

  // The item is spread last, so a url of its own wins over the one made from the path, as
  // decksUrl$ does.
  const page = (path: string, item: MenuItem): MenuItem => ({ url: commandsTo(path), ...item });
  const forVisitors: MenuItem = { slot: 'end', when: auth.isNotAuthenticated$ };
  // Signed in on a wide screen, the decks page opens with decks/manage-tags as its detail; if
  // either is false, the detail is null.
  const decksUrl$ = combineLatest([
    auth.isAuthenticated$,
    inject(MediaService).whenMedia('>=lg'),
  ]).pipe(
    map(([signedIn, wide]) =>
      commandsTo('decks', signedIn && wide ? ['decks', 'manage-tags'] : null),
    ),
  );

  const entranceItems: MenuItem[] = [
    {
      ...forVisitors,
      id: 'sign-up',
      title: 'Sign up',
      icon: 'star',
      color: 'warning',
      // Looked up on the click, not while the list is built, so a missing provider fails only
      // then.
      action: () => injector.get(ACCOUNT_ENTRANCE).signup(),
    },
    {
      ...forVisitors,
      id: 'log-in',
      title: 'Log in',
      icon: 'log-in',
      action: () => injector.get(ACCOUNT_ENTRANCE).login(),
    },
  ];

  return [
    page('news', { id: 'news', title: 'News', icon: 'newspaper' }),
    page('metagame', {
      id: 'metagame',
      title: 'Metagame',
      icon: 'podium',
      urlDirection: 'root',
    }),
    page('cards', { id: 'cards', title: 'Cards & Prices', icon: 'trending-up' }),
    page('decks', { id: 'my-decks', title: 'My Decks', icon: 'logo-buffer', url: decksUrl$ }),
    page('collection', { id: 'my-cards', title: 'My Cards', icon: 'book', iconMode: 'md' }),
    page('simulate', {
      id: 'simulate',
      title: 'Playtest',
      icon: 'game-controller',
      when: access.can$(access.actions.decks.SIMULATE.LIST),
    }),
    page('tourneys', {
      id: 'tourney',
      title: 'Tourneys',
      icon: 'trophy',
      when: access.can$(access.actions.events.TOURNEYS.LIST),
    }),
    ...entranceItems,
    page('privacy', {
      ...forVisitors,
      id: 'privacy-policy',
      title: 'Privacy',
      icon: 'shield-checkmark-sharp',
    }),
    page('account', {
      id: 'account',
      slot: 'end',
      title: auth.authenticatedUser$.pipe(map((user) => user.getFirstName() ?? 'Account')),
      icon: 'person',
      when: auth.isAuthenticated$,
    }),
    { id: 'quit', slot: 'end', title: 'Quit', icon: 'power', ...quitting },
  ] satisfies MenuItem[];
}
