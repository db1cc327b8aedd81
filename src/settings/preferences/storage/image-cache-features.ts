import type { ImageCacheFeature } from '#core';

interface FeatureRow {
  feature: ImageCacheFeature;
  label: string;
  description: string;
  /** Decks and binders have an owner, so caching can be limited to the user's own. */
  hasOwner: boolean;
}

/** The features whose images can be kept on the device, in the order of their rows. */
export const IMAGE_CACHE_FEATURES: readonly FeatureRow[] = [
  {
    feature: 'binders',
    label: 'Binders',
    description:
      'Images are cached as cards are displayed. (NOTE: This currently means scrolling down the entire binder.)',
    hasOwner: true,
  },
  {
    feature: 'decks',
    label: 'Decks',
    description: 'Images are cached when decks are opened.',
    hasOwner: true,
  },
  {
    feature: 'cards',
    label: 'Cards & Prices',
    description: 'Images are cached as cards are displayed in search results.',
    hasOwner: false,
  },
  {
    feature: 'playtest',
    label: 'Playtest',
    description: 'Images are cached when the simulator is started.',
    hasOwner: false,
  },
];
