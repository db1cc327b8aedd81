import { type Card, cardIsToken, QueryParser } from '#cards/core/pure';
import { Strings } from '#util';
import { comparable } from './import-texts';

const { sanitizeValue } = new QueryParser();

/** The distinct face names: "Dusk/Dawn" has two, "Steam Vents // Steam Vents" one. */
export function faceNamesOf(name: string): string[] {
  return [...new Set(name.split(/\/+/).map((face) => face.trim()))];
}

/** What all spellings of a name share: "Lim-Dûl/Æther" gives "lim-dul // aether". */
export function nameKey(name: string): string {
  const plain = Strings.sanitizeDiacritics(comparable(name), { form: 'NFD' });
  return faceNamesOf(sanitizeValue(plain).replaceAll('æ', 'ae')).join(' // ');
}

/** The letters of a name, for comparing it with one that lacks an apostrophe or a comma. */
export function letterKey(name: string): string {
  return nameKey(name).replace(/[^\p{L}\d]/gu, '');
}

/** What people and programs add to a name: a remark, a price, a variant, "Token", another face, a plural. */
const ADDITIONS = [
  /\s[-–—]+\s.*$/,
  /\s+@?[$€£]?\d[\d.,]*\s*(?:[$€£]|usd|eur|gbp)?$/i,
  /\s*[([].*$/,
  / token$/i,
  / \/\/ .*$/,
  /(?<=^(?:island|swamp|mountain|forest))s$/i,
];

/** The names that a text may mean, from the whole text on: "Bird Token (Blue)", "Bird Token", "Bird". */
export function namesIn(text: string): string[] {
  const names = [text];
  for (const addition of ADDITIONS) {
    const shorter = names.at(-1)?.replace(addition, '');
    if (shorter && shorter !== names.at(-1)) names.push(shorter);
  }
  return names;
}

/** Art cards bear the names of playable cards, and are rarely what a list means. */
export function isArtCard(card: Card): boolean {
  return card.layout === 'art_series';
}

/** Finds fetched printings by name, however another program spells it. */
export class NameIndex {
  private readonly byName = new Map<string, Card[]>();
  private readonly byKey = new Map<string, Card[]>();
  private readonly byFace = new Map<string, Card[]>();

  constructor(
    cards: readonly Card[],
    private readonly options: { firstFaceOnly?: boolean } = {},
  ) {
    this.add(cards);
  }

  add(cards: readonly Card[]): void {
    for (const card of cards) {
      file(this.byName, comparable(card.name), card);
      if (isArtCard(card)) continue;
      file(this.byKey, letterKey(card.name), card);
      // Not the faces of the key: "Summon: Choco/Mog" has only one.
      const faces = card.name.split(' // ');
      if (faces.length < 2) continue;
      for (const face of this.options.firstFaceOnly ? faces.slice(0, 1) : faces) {
        file(this.byFace, letterKey(face), card);
      }
    }
  }

  /**
   * The printings of this very name, then those of another spelling, else those with such a face.
   * Art cards come only under their very name.
   */
  all(name: string): Card[] {
    for (const shorter of namesIn(name)) {
      const key = letterKey(shorter);
      const spelled = this.byKey.get(key) ?? this.byFace.get(key) ?? [];
      const found = [...new Set([...(this.byName.get(comparable(shorter)) ?? []), ...spelled])];
      // "Ornithopter Token" is not the card "Ornithopter".
      const isToken = shorter !== name && / token\b/i.test(name);
      const fitting = isToken ? found.filter((card) => cardIsToken(card)) : found;
      if (fitting.length) return fitting;
    }
    return [];
  }

  /** The playable printings that fit the name best. */
  best(name: string): Card[] {
    const playable = this.all(name).filter((card) => !isArtCard(card));
    const exact = playable.filter((card) => comparable(card.name) === comparable(name));
    return exact.length ? exact : playable;
  }
}

function file(table: Map<string, Card[]>, key: string, card: Card): void {
  const cards = table.get(key);
  if (cards) cards.push(card);
  else if (key) table.set(key, [card]);
}
