/*
 * Builds the options of the home page tour, which are plain data: there are no hooks, no
 * navigation function and nothing to put back at the end. All steps but the last carry the home
 * route, and the last one points at the app menu. `HomeTours` spreads these options over its
 * common ones, so the target timeout of 500 ms here replaces the general 5000 ms.
 */
import { inject } from '@angular/core';
import { PlatformService } from '#core';
import type { TourOptions } from '#ui';

/** The tour of the home page and the side menu. Needs an injection context. */
export function contentTour(): TourOptions {
  // Read once, as the options are built. It decides the names of the last two steps: on mobile
  // they are `content_news_more` and `app_menu_mobile`, elsewhere `menu_news` and `app_menu`.
  // Their selectors are the same in both cases.
  const isMobile = inject(PlatformService).is('mobile');
  const route = ['/'];
  return {
    waitingTime: 250,
    // Its page is there already, so what is missing now is not likely to come.
    targetTimeout: 500,
    steps: [
      {
        name: 'tools_life_counter',
        route,
        title: 'Life counter',
        text:
          'Our stunning life-counter is quick and easy to use. Tap this icon to start or ' +
          'continue a game.',
        stepDefaultPosition: 'top',
      },
      {
        name: 'tools_trade',
        route,
        title: 'Trade cards, verify prices',
        text:
          'Tap this icon (or swipe from right to left) to open the trade-tool and ' +
          'quick-search panel.',
        stepDefaultPosition: 'top',
      },
      {
        name: 'tools_quick_search',
        route,
        title: 'Search cards, decks & more',
        text: 'Tap this icon (or swipe from right to left) to open the quick-search panel.',
        stepDefaultPosition: 'top',
      },
      {
        name: 'content_spoilers',
        route,
        title: 'Stay ahead',
        text: 'Spoilers are always current, and easy to find.',
        stepDefaultPosition: 'bottom',
      },
      {
        name: 'content_metagame',
        route,
        title: 'See winners',
        text: 'We track tournaments across the world and bring results to you.',
      },
      {
        name: 'content_winning_cards',
        route,
        title: 'Learn the meta',
        text:
          'Explore cards that perform well, and know what your opponents are bringing to the ' +
          'table before you even sit down.',
      },
      {
        name: 'content_news_0',
        route,
        title: 'Stay current',
        text: 'The latest articles and content is always at your fingertips.',
      },
      {
        name: isMobile ? 'content_news_more' : 'menu_news',
        selector: '#menu_news',
        route,
        title: 'See more',
        text: 'A dedicated news and articles area keeps information coming.',
      },
      {
        name: isMobile ? 'app_menu_mobile' : 'app_menu',
        selector: '#app_menu',
        title: 'Everything "Magic"',
        text:
          'Use the app menu to access more features. Quivane is a limitless source of ' +
          'information, a tool for building decks, tracking collections, and staying on top ' +
          'of the metagame.',
      },
    ],
  };
}
