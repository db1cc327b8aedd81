/**
 * Plain data from which the preconstructed decks are drawn: each product names its decks and tells
 * by colour combination or commander which cards fit them. The order of the products, and of the
 * decks in them, matters, because a deck's place in the whole list becomes its id. A deck added at
 * the very end leaves the other ids as they are.
 */
export interface PreconProduct {
  /**
   * Becomes the description of each of the product's decks and, in its URL form, one of their
   * tags.
   */
  name: string;
  /**
   * A day as YYYY-MM-DD, since the time of day is appended to it to make the deck's creation date.
   */
  released: string;
  /** Each deck's name, with its colour combination or, in a commander product, its commander. */
  decks: Record<string, string>;
  /**
   * If set, the decks are built around a commander with 100 cards, otherwise with 60.
   */
  commander?: true;
}

/** The products are invented, like the sets that they are named after. */
export const PRECON_PRODUCTS: readonly PreconProduct[] = [
  {
    name: 'Vesper Rising Commander',
    released: '2025-09-26',
    commander: true,
    decks: {
      'Evening Muster': 'Aurelia, the Warleader',
      'Deep Roots': 'Tatyova, Benthic Druid',
      'Sparks of Genius': 'Niv-Mizzet, Parun',
      'Fourfold Choir': "Atraxa, Praetors' Voice",
    },
  },
  {
    name: 'Vesper Rising Starter Kit',
    released: '2025-09-26',
    decks: { 'Last Light': 'azorius', 'First Embers': 'rakdos' },
  },
  {
    name: 'The Ninth Door Challenger Decks',
    released: '2024-11-15',
    decks: {
      'Keys and Whispers': 'dimir',
      'Break It Down': 'gruul',
      'Toll of Passage': 'orzhov',
      'Three Thresholds': 'jeskai',
    },
  },
  {
    name: 'Archive of Lamps Welcome Decks',
    released: '2023-09-09',
    decks: {
      'Lamp Bearers': 'white',
      'Quiet Study': 'blue',
      'Forbidden Shelves': 'black',
      'Burn the Index': 'red',
      'Ivy in the Stacks': 'green',
    },
  },
  {
    name: 'Mosswake Hollow Theme Decks',
    released: '2020-09-25',
    decks: {
      'Rot and Bloom': 'golgari',
      'Hollow Wardens': 'selesnya',
      'Strange Growth': 'simic',
      'Tooth and Toadstool': 'jund',
    },
  },
  {
    name: 'Tidebound Intro Packs',
    released: '2016-04-08',
    decks: {
      'Storm Front': 'izzet',
      'Harbor Watch': 'bant',
      Undertow: 'esper',
      'Wreckers Coast': 'grixis',
    },
  },
  {
    name: 'Emberwake Duel Decks',
    released: '2009-10-02',
    decks: { 'Forge Legion': 'boros', 'Ash Gardens': 'sultai' },
  },
  {
    name: 'The Salt Road Theme Decks',
    released: '2001-10-01',
    decks: {
      'Caravan Guard': 'abzan',
      'Dune Raiders': 'mardu',
      'Oasis Beasts': 'naya',
      Mirage: 'temur',
      'Dry Wells': 'black',
    },
  },
];
