/**
 * Lists the preference pages that the account page links to; its filter keeps the order given here
 * and drops the betaOnly entries for users without beta access.
 */
export interface PreferenceLink {
  /** Below "preferences" in the detail outlet. */
  path: string;
  title: string;
  line: string;
  /**
   * Left out, the link is meant for everyone.
   */
  betaOnly?: boolean;
}

export const PREFERENCE_LINKS: PreferenceLink[] = [
  {
    path: 'cards',
    title: 'Cards & Prices',
    line: 'Currency, content warnings, and other options.',
  },
  {
    path: 'notifications',
    title: 'Display & Notifications',
    line: 'Control screen sleep, default launch screen & background alerts.',
  },
  {
    path: 'content',
    title: 'Articles & Content',
    line: 'Choose how external content is displayed.',
  },
  {
    path: 'storage',
    title: 'Storage & Offline Images',
    line: 'Manage offline data, images, and storage settings.',
    betaOnly: true,
  },
  {
    path: 'social',
    title: 'Discord & Social',
    line: 'Link your account for access to the Quivane Discord Server.',
  },
];
