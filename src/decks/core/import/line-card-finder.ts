import { type Card } from '#cards/core/pure';
import type { CardLookup } from './card-lookup';
import {
  addWarning,
  preferFinish,
  preferTreatment,
  setResult,
  warnOfSubstitute,
} from './card-matches';
import type { ImportLineParsed, ParsedLine } from './import-result';
import { setNamesOf } from './import-texts';
import { isArtCard, letterKey, NameIndex, namesIn } from './name-index';
import { isPrinting, searchTextsOf } from './search-names';
import { searchSideBySide } from './search-side-by-side';
import { isOfSet } from './set-names';
import { unreadPartsOf } from './unread-marks';

/** Beyond this, and with fewer hits than misses, the text is hardly a list of cards. */
export const TOLERATED_MISSES = 5;
/** A text with more of them is hardly a list of cards either. */
const MOST_HEADINGS = 30;

/** Gives lines their cards: from what the searches brought, else by a lookup of the one name. */
export class LineCardFinder {
  private readonly byName: NameIndex;
  private readonly lookedUp = new Map<string, Card | null>();
  private readonly setNames = new Map<string, Promise<Card[]>>();
  private readonly setCodes = new Map<string, Promise<Card[]>>();

  constructor(
    found: Card[],
    private readonly lookup: CardLookup,
  ) {
    this.byName = new NameIndex(found, { firstFaceOnly: true });
  }

  add(cards: readonly Card[]): void {
    this.byName.add(cards);
  }

  /** Whether a card that the searches brought bears the line's name. */
  knows({ parsed }: ParsedLine): boolean {
    return this.byName.all(parsed.name).length > 0;
  }

  /** Whether the text beside the name may name a set, of which we don't have the card yet. */
  lacksNamedSet(line: ParsedLine): boolean {
    const { name, set_name, set_code } = line.parsed;
    const printings = set_code ? [] : this.byName.all(name);
    const [card] = printings;
    if (!card) return false;
    return set_name
      ? !printings.some((printing) => isOfSet(printing, set_name))
      : unreadPartsOf(line, card).length > 0;
  }

  /** Whether the line is a card's name, as a whole or in one of the given forms. */
  matchExactly(line: ParsedLine, names = [line.parsed.name]): boolean {
    const card = this.choosePrinting(line);
    // "Order #12345" is not one half of "Order // Chaos".
    const isNumbered = /#\d/.test(line.text.join('')) && !line.parsed.set_code;
    const isName = !!card && bearsName(card, names) && !(isNumbered && card.name.includes(' // '));
    if (isName) setResult(line, card);
    return isName;
  }

  /** Looks for the cards of lines that may lack commas and apostrophes. */
  async learnSpellings(lines: readonly ParsedLine[]): Promise<void> {
    if (lines.length > MOST_HEADINGS) return;
    const find = ({ parsed }: ParsedLine) => this.lookup.findSpelled(parsed.name);
    this.byName.add(await searchSideBySide(lines, find));
  }

  /** Gives back the lines that found no card. */
  async match(lines: ParsedLine[]): Promise<ParsedLine[]> {
    const misses: ParsedLine[] = [];
    let hits = 0;
    let hopeless = false;
    for (const line of lines) {
      const { name } = line.parsed;
      const card = this.choosePrinting(line) ?? (await this.lookUp(name, hopeless));
      if (card) {
        if (await this.lacksSet(line.parsed, card)) warnOfSubstitute(line, 'name only');
        if (await this.isRemark(line))
          Object.assign(line, { isSubstitute: false, warning: undefined });
        setResult(line, card);
        // "Burn" may be a heading, but "4 Burn" is the half of a card.
        const isCounted = /\d/.test(line.text.join(''));
        if (!bearsName(card, namesIn(name), isCounted)) {
          line.isGuess = true;
          addWarning(line, `Found: '${card.name}'`);
        }
        hits++;
      } else {
        delete line.warning;
        misses.push(line);
      }
      hopeless ||= misses.length > TOLERATED_MISSES && misses.length > hits;
    }
    return misses;
  }

  private choosePrinting(line: ParsedLine): Card | undefined {
    const {
      name,
      set_code,
      set_name,
      collector_number,
      multiverse_ids = [],
      details,
    } = line.parsed;
    const printings = this.byName.all(name);
    const choose = (cards: Card[]) =>
      preferFinish(preferTreatment(cards, line.text), details.finish);
    const namesPrinting = !!set_code || multiverse_ids.length > 0;
    const fallBack = (using: string, asked: Partial<ImportLineParsed>) => {
      warnOfSubstitute(line, using, namesPrinting || !!collector_number);
      return printings.find((card) => !isArtCard(card) && isPrinting(card, asked));
    };
    const ofSet = printings.filter((card) => isOfSet(card, set_name));
    const ofNumber = ofSet.filter((card) => isPrinting(card, { collector_number }));
    return (
      choose(ofNumber.length ? ofNumber : ofSet) ??
      choose(
        printings.filter(
          (card) => (namesPrinting || !isArtCard(card)) && isPrinting(card, line.parsed),
        ),
      ) ??
      (collector_number
        ? fallBack('name and collector number', { collector_number })
        : undefined) ??
      (set_code ? fallBack('name and set code', { set_code }) : undefined) ??
      fallBack('name only', {})
    );
  }

  /** Whether the text beside the name, which may be a remark, names a set that the card isn't of. */
  private async lacksSet({ set_name }: ImportLineParsed, card: Card): Promise<boolean> {
    if (!set_name || isOfSet(card, set_name)) return false;
    const isSet =
      this.setNames.get(set_name) ??
      this.lookup.findTexts('set_name', setNamesOf(set_name), { limit: 1 });
    this.setNames.set(set_name, isSet);
    return (await isSet).length > 0;
  }

  /** Whether what looks like a set code in small letters is a word: "Opt (flex)". */
  private async isRemark({ parsed, text, isSubstitute }: ParsedLine): Promise<boolean> {
    const { set_code: code = '' } = parsed;
    if (!isSubstitute || !/^\p{L}+$/u.test(code) || !text.join('').includes(code)) return false;
    const found =
      this.setCodes.get(code) ?? this.lookup.findTexts('set_code', [code], { limit: 1 });
    this.setCodes.set(code, found);
    return !(await found).length;
  }

  private async lookUp(name: string, withoutAsking: boolean): Promise<Card | null | undefined> {
    if (!withoutAsking && !this.lookedUp.has(name)) {
      const [text = ''] = searchTextsOf(name);
      const { doc } = await this.lookup.getCard(text, { games: 'paper' });
      if (doc) this.lookup.cache.put([doc]);
      this.lookedUp.set(name, doc);
    }
    return this.lookedUp.get(name);
  }
}

function bearsName(card: Card, names: string[], anyFace = false): boolean {
  const faces = card.name.split(' // ');
  const own = [card.name, ...(anyFace ? faces : faces.slice(0, 1))].map(letterKey);
  return names.some((name) => own.includes(letterKey(name)));
}
