/**
 * Describes the invented sets and builds them anew on each call to sampleSets. A set carries what
 * its printings need: the code that goes into their identifiers, the release date that decides
 * which sets may reprint a card, and the formats and games it opens. The format lists grow from
 * one another, so newer sets open what older ones do and more. Callers compare sets by identity,
 * so results of different calls must not be mixed.
 */
export interface SampleSet {
  /**
   * Hashed into the identifier of each printing, so a changed code changes them all.
   */
  code: string;
  name: string;
  /**
   * Besides being shown, it decides whether printings count as found in boosters, as core,
   * expansion, masters and funny sets do.
   */
  type: string;
  /**
   * Written as year-month-day, because the dates are compared as text.
   */
  released: string;
  /** The formats that a printing in this set opens to its card, beside the eternal ones. */
  formats: string[];
  /**
   * Decides which online identifiers a printing gets: "arena" and "mtgo" each bring their own.
   */
  games: string[];
  /**
   * The code of the set this one accompanies.
   */
  parent?: string;
}

const DAY = 86_400_000;
const OLD = ['premodern'];
const MODERN = ['modern'];
/**
 * Includes the modern list, and the standard list below includes this one in turn, so a card in a
 * standard set is open in all of them.
 */
const PIONEER = [...MODERN, 'pioneer', 'explorer', 'historic', 'timeless', 'gladiator', 'brawl'];
const STANDARD = [...PIONEER, 'standard', 'standardbrawl', 'alchemy', 'future'];
const PAPER = ['paper', 'mtgo'];
const EVERYWHERE = [...PAPER, 'arena'];

export function dayFromNow(days: number): string {
  // Counts in UTC and keeps the date alone, so the day may differ from the local one around
  // midnight.
  return new Date(Date.now() + days * DAY).toISOString().slice(0, 10);
}

/**
 * Without formats a set opens nothing of its own: a masters printing leaves the legalities of its
 * card unchanged.
 */
function set(
  code: string,
  name: string,
  type: string,
  released: string,
  formats: string[] = [],
): SampleSet {
  // Historic is taken as the sign that a set is also on Arena. The digital set replaces this list
  // afterwards, as it is found there alone.
  return {
    code,
    name,
    type,
    released,
    formats,
    games: formats.includes('historic') ? EVERYWHERE : PAPER,
  };
}

/** The sets are invented, so that nobody takes a sample printing or its price for a real one. */
export function sampleSets() {
  // Built ahead of the result because it appears there twice, by name and among the regular sets;
  // both must be the same object for comparisons with sets.latest to hold. The same goes for the
  // oldest set.
  const latest = set('vsp', 'Vesper Rising', 'expansion', '2025-09-26', STANDARD);
  const oldest = set('fst', 'First Light', 'core', '1995-04-21', [...OLD, 'oldschool']);
  const masters = set('rlq', 'Reliquary Masters', 'masters', '2022-07-08');
  return {
    oldest,
    latest,
    masters,
    /** Where cards are first printed, oldest first. */
    regular: [
      oldest,
      set('slt', 'The Salt Road', 'expansion', '2001-10-01', OLD),
      set('emb', 'Emberwake', 'expansion', '2009-10-02', MODERN),
      set('tid', 'Tidebound', 'expansion', '2016-04-08', PIONEER),
      set('mos', 'Mosswake Hollow', 'expansion', '2020-09-25', PIONEER),
      set('aol', 'Archive of Lamps', 'core', '2023-09-09', STANDARD),
      set('nin', 'The Ninth Door', 'expansion', '2024-11-15', STANDARD),
      latest,
    ],
    commander: {
      ...set('vsc', 'Vesper Rising Commander', 'commander', latest.released),
      parent: 'vsp',
    },
    promos: { ...set('pvsp', 'Vesper Rising Promos', 'promo', latest.released), parent: 'vsp' },
    tokens: { ...set('tvsp', 'Vesper Rising Tokens', 'token', latest.released), parent: 'vsp' },
    oddities: set('odd', 'Cabinet of Oddities', 'funny', '2017-12-08'),
    digital: {
      ...set('glm', 'Glass Meridian', 'masters', '2021-05-27', ['historic']),
      games: ['arena'],
    },
    upcoming: set('aur', 'Aurora Parliament', 'expansion', dayFromNow(30), ['future']),
  };
}
