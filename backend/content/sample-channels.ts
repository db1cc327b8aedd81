/** A made-up channel. Its logo is drawn in the mana `color`. */
export interface SampleChannel {
  name: string;
  type: 'internal' | 'podcast' | 'blog';
  description?: string;
  promoted?: boolean;
  hasSite?: boolean;
  color: 'W' | 'U' | 'B' | 'R' | 'G';
}

/** The channels by id. "Sample" stands in every name, so that nobody takes them for real ones. */
export const SAMPLE_CHANNELS = {
  quivane: {
    name: 'Quivane Sample News',
    type: 'internal',
    description: 'How to get the most out of Quivane, one feature at a time.',
    color: 'G',
  },
  workshop: {
    name: 'Sample Deck Workshop',
    type: 'blog',
    description: 'Decks taken apart and put together again.',
    promoted: true,
    hasSite: true,
    color: 'R',
  },
  podcast: {
    name: 'The Sample Hand',
    type: 'podcast',
    description: 'Two players, seven cards and an hour to disagree about them.',
    hasSite: true,
    color: 'B',
  },
  sets: {
    name: 'Sample Set Review',
    type: 'blog',
    description: 'Every sample set, from First Light to the next previews.',
    hasSite: true,
    color: 'U',
  },
  ledger: { name: 'Sample Binder Ledger', type: 'blog', color: 'W' },
} satisfies Record<string, SampleChannel>;

export type ChannelId = keyof typeof SAMPLE_CHANNELS;
