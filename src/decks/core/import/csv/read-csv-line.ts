import { Booleans, Numbers } from '#util';
import type { ImportCurrencyOptions } from '../import-options';
import type { CsvField, ImportLine, ImportZone } from '../import-result';
import { comparable } from '../import-texts';
import { LABELS_ZONE_MAIN, LABELS_ZONE_SIDEBOARD } from '../import-vocabulary';
import type { CsvRow } from './csv-reader';
import { isNoteRow, sanitizeCollectorNumber, sanitizeName } from './csv-rows';
import type { CsvLayout } from './find-columns';
import { getDetailsFromRow } from './get-details-from-row';

/** Every row becomes a line, so that the user sees what became of each. */
export function readCsvLine(
  row: CsvRow,
  number: number,
  layout: CsvLayout,
  options: ImportCurrencyOptions,
): ImportLine {
  const line = { number, text: row };
  if (!row.length) return { ...line, ignore: true, warning: 'Ignored empty line.' };
  if (row.length === 1) {
    if (number === 1 && isNoteRow(row)) return { number, text: [], warning: row[0] };
    return { ...line, err: new Error('Improper formatting: Not enough columns.') };
  }
  try {
    return { ...line, ...readCells(row, layout, options) };
  } catch (error) {
    return { ...line, err: error instanceof Error ? error : new Error(String(error)) };
  }
}

function readCells(
  row: CsvRow,
  { columns, header }: CsvLayout,
  options: ImportCurrencyOptions,
): Pick<ImportLine, 'parsed' | 'detailed'> {
  const cell = (field: CsvField) => row[columns[field]];
  const details = getDetailsFromRow(row, columns, options);
  const multiverseId = Numbers.ensureInteger(cell('multiverse_ids'), -1);
  return {
    detailed: Object.keys(details).length > 1,
    parsed: {
      quantity: Numbers.ensureInteger(cell('quantity'), 1),
      name: sanitizeName(cell('name')),
      set_code: cell('set_code'),
      set_name: cell('set_name'),
      collector_number: sanitizeCollectorNumber(cell('collector_number')),
      id: cell('id'),
      mtgo_id: cell('mtgo_id'),
      arena_id: cell('arena_id'),
      multiverse_ids: multiverseId < 0 ? [] : [multiverseId],
      details,
      zone:
        columns.zone < 0
          ? null
          : zoneOf(comparable(header[columns.zone]), comparable(cell('zone'))),
    },
  };
}

/** A column either names the zone, or is headed "sideboard" and says yes or how many. */
function zoneOf(label: string, value: string): ImportZone {
  if (!label || !value || LABELS_ZONE_MAIN.includes(label)) return 'main';
  const saysYes = Booleans.isTrueProperty(value) || Numbers.ensureInteger(value) > 0;
  const isSideboard =
    LABELS_ZONE_SIDEBOARD.includes(value) || (saysYes && LABELS_ZONE_SIDEBOARD.includes(label));
  return isSideboard ? 'sb' : 'main';
}
