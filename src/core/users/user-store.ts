import { Service } from '@angular/core';
import { Store } from '#platform';
import type { Preferences } from './preferences';

/** Which images of a feature are kept on the device. */
export const IMAGE_CACHE_MODES = ['all', 'mine', 'none'] as const;
export type ImageCacheMode = (typeof IMAGE_CACHE_MODES)[number];
export type ImageCacheFeature = 'cards' | 'decks' | 'binders' | 'playtest';

export interface ImageCacheSettings {
  /** One entry for each configured feature, such as "decks_mine". */
  features: string[];
  modes?: string;
  percentQuota?: number;
}

export interface PwaSettings {
  installDeclined: boolean;
  /** Epoch milliseconds: the end of the snooze, or the moment of declining. */
  installSnoozed: number;
}

export interface UserState {
  authenticated: boolean;
  prefs: Preferences | null;
  /** The device's settings, which never go to the server. */
  settings: { imageCache: ImageCacheSettings | null; pwa: PwaSettings };
}

export const INITIAL_IMAGE_CACHE: ImageCacheSettings = {
  features: [],
  modes: 'lru',
  percentQuota: 80,
};

@Service()
export class UserStore extends Store<UserState> {
  constructor() {
    const pwa = { installDeclined: false, installSnoozed: 0 };
    super(
      { authenticated: false, prefs: null, settings: { imageCache: INITIAL_IMAGE_CACHE, pwa } },
      { name: 'user', shared: ['prefs', 'settings'] },
    );
  }
}
