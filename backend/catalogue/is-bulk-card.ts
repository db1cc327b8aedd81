/*
 * Decides whether an unknown value may be treated as a bulk card, by combining small checks for
 * text, records and lists of either. The face check serves twice: for the entries of `card_faces`
 * and for the record itself, because a card without faces carries the face fields directly. Fields
 * not named here pass unchecked, whatever they hold.
 */
import type { BulkCard } from './bulk-card';

type Fields = Record<string, unknown>;
type Check = (value: unknown) => boolean;

const isText: Check = (value) => typeof value === 'string';
const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const listOf = (check: Check) => (value: unknown) => Array.isArray(value) && value.every(check);

/** Whether each of the fields is absent or passes the check. */
function optional(record: Fields, fields: string[], check: Check): boolean {
  // `== null` lets `null` pass as well as a missing field, so code behind this check must expect
  // both.
  return fields.every((field) => record[field] == null || check(record[field]));
}

const FACE_TEXTS = ['oracle_id', 'mana_cost', 'type_line', 'oracle_text'];
const REQUIRED_TEXTS = ['id', 'name', 'set', 'collector_number'];
const TEXTS = ['layout', 'set_name', 'set_type', 'rarity', 'released_at', 'lang'];
const TEXT_LISTS = ['color_identity', 'keywords', 'games', 'finishes'];

function isFace(face: unknown): boolean {
  return (
    isRecord(face) &&
    isText(face['name']) &&
    optional(face, FACE_TEXTS, isText) &&
    optional(face, ['colors', 'color_indicator'], listOf(isText)) &&
    optional(face, ['image_uris'], isRecord)
  );
}

/** Whether a record names a printing, and the fields that anyone computes with have their form. */
export function isBulkCard(record: unknown): record is BulkCard {
  // Required texts must also be non-empty: a record with `name: ''` fails.
  return (
    isRecord(record) &&
    REQUIRED_TEXTS.every((field) => record[field] && isText(record[field])) &&
    isFace(record) &&
    optional(record, TEXTS, isText) &&
    optional(record, TEXT_LISTS, listOf(isText)) &&
    optional(record, ['card_faces'], listOf(isFace)) &&
    optional(record, ['all_parts', 'rulings'], listOf(isRecord)) &&
    optional(record, ['legalities', 'prices', 'purchase_uris'], isRecord)
  );
}
