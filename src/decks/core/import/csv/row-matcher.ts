/*
 * Picks a printing for each table row from cards that were fetched beforehand. The constructor
 * indexes them by number and by name. A match by number settles the row at once; otherwise the
 * name gives the candidates, which set, number and finish narrow down, with a warning where the
 * choice is a guess.
 */
import { type Card, QueryParser } from '#cards/core/pure';
import { preferFinish, preferTreatment, setResult } from '../card-matches';
import type { CsvColumns, ImportLineParsed, ParsedLine } from '../import-result';
import { comparable, readCollectorNumber } from '../import-texts';
import { isArtCard, NameIndex } from '../name-index';
import { cardsOfSet } from '../set-names';
import { SET_AND_NUMBER } from './find-printing-columns';

const { sanitizeValue } = new QueryParser();

/** Chooses, among the fetched printings, the one that each row of a table means. */
export class RowMatcher {
  private readonly byName: NameIndex;
  private readonly byNumber: Map<string, Card>;
  /**
   * Rows often repeat a name, so the candidates are kept under the name as the row has it.
   */
  private readonly candidates = new Map<string, Card[]>();

  constructor(
    cards: readonly Card[],
    private readonly columns: CsvColumns,
  ) {
    this.byName = new NameIndex(cards);
    // If two cards share a key, the later one replaces the earlier.
    this.byNumber = new Map(cards.flatMap((card) => numbersOf(card).map((key) => [key, card])));
  }

  match(line: ParsedLine): void {
    // With neither a number nor a name that fits, the line is left without a result.
    const card = this.identify(line.parsed) ?? this.chooseByName(line);
    if (card) setResult(line, card);
  }

  /** An id holds whatever the name says; other catalogues' numbers only where there is no name. */
  private identify(row: ImportLineParsed): Card | undefined {
    const id = sanitizeValue(row.id ?? '');
    // With a name, only the id is tried here; the other numbers are compared later, among the
    // cards of that name.
    const keys = numbersOf(row.name ? { id } : { ...row, id });
    return keys.map((key) => this.byNumber.get(key)).find(Boolean);
  }

  private chooseByName(line: ParsedLine): Card | undefined {
    const row = line.parsed;
    const candidates = this.candidates.get(row.name) ?? this.byName.all(row.name);
    this.candidates.set(row.name, candidates);

    // Without a column of sets, one may stand beside the name: "Opt [Ixalan]".
    const beside = line.text[this.columns.name]?.match(/(?<=.[([])[^)\]]+/g) ?? [];
    const texts = [row.set_code, row.set_name].filter(Boolean);
    const [, , beneath] = SET_AND_NUMBER.exec(texts.join(' ')) ?? [];
    const ofSet = cardsOfSet(candidates, texts.length ? texts : beside);
    // A number written in the set's cell serves when the row has none of its own.
    const number = row.collector_number || readCollectorNumber(beneath);
    // Blank cells in both set columns leave the set open. Undefined means that there is no such
    // column, which `hasSets` tells apart.
    const leavesSetOpen = row.set_code === '' && row.set_name === '';
    // A name and a number are enough in a table that has no column of sets.
    const hasSets = row.set_code !== undefined || row.set_name !== undefined;
    const inSet = (card: Card) =>
      leavesSetOpen ||
      (!hasSets && !ofSet.length && equals(card.collector_number, number)) ||
      ofSet.includes(card);
    // Without any number, the set alone is exact. Where a number column exists but is blank, the
    // set isn't enough. The last test is for tables that put a catalogue number in the number
    // column.
    const isExact = (card: Card) =>
      (inSet(card) &&
        ((this.columns.collector_number < 0 && !beneath) ||
          equals(card.collector_number, number))) ||
      card.multiverse_ids?.some((id) => row.multiverse_ids?.includes(id)) ||
      [card.mtgo_id, card.mtgo_foil_id].some((id) => equals(id, String(row.mtgo_id ?? ''))) ||
      [card.arena_id, card.mtgo_id, card.mtgo_foil_id].some((id) => equals(id, number));

    const playable = candidates.filter((card) => !isArtCard(card));
    const choose = (cards: Card[]) =>
      preferFinish(preferTreatment(cards, line.text), row.details.finish);
    const exact = choose((leavesSetOpen ? playable : candidates).filter(isExact));
    // Falls back from the exact printing to any of the set, then to any of the name. Art cards can
    // only be reached by an exact match.
    const card = exact ?? choose(playable.filter(inSet)) ?? choose(playable);
    if (card && (!exact || leavesSetOpen)) {
      const reason = exact ? 'No set was provided.' : 'No exact match found.';
      line.warning = `${reason} Using: '${card.set_name} (${card.set_code})'`;
      // A row that gave just a name still gets the warning, but isn't a substitute, as it asked
      // for no printing.
      line.isSubstitute = !exact && (texts.length > 0 || !!number);
    }
    return card;
  }
}

function equals(value: string | number | undefined, wanted: string): boolean {
  // Only `value` is made comparable, so `wanted` must come in that form. An empty `wanted` matches
  // nothing.
  return !!wanted && value !== undefined && comparable(String(value)) === wanted;
}

/** The keys under which a printing is known without its name, the surest first. */
function numbersOf(
  source: Pick<ImportLineParsed, 'id' | 'mtgo_id' | 'multiverse_ids'> & {
    arena_id?: string | number;
  },
): string[] {
  const { id, mtgo_id, arena_id, multiverse_ids = [] } = source;
  // The order of this literal is the order of trust. The kind is part of the key, so that equal
  // numbers of two catalogues don't collide: multiverse_ids [7, 9] gives "multiverse_ids 7" and
  // "multiverse_ids 9".
  return Object.entries({ id, multiverse_ids, mtgo_id, arena_id }).flatMap(([kind, numbers]) =>
    [numbers].flat().flatMap((number) => (number ? `${kind} ${number}` : [])),
  );
}
