/*
 * Checks how cells become finishes, conditions and ISO dates, using one-cell rows so that no
 * neighbouring column can supply the answer.
 */
import { getDetailsFromRow, withPlainDates } from './get-details-from-row';

describe('getDetailsFromRow', () => {
  // The column counts too: "Gilded Foil" reads as foil, so under "etched" it sets nothing and the
  // default nonfoil remains.
  it.each([
    ['finish', 'Double Rainbow Foil', 'foil'],
    ['finish', 'Etched Foil', 'etched'],
    ['finish', 'Non-Foil', 'nonfoil'],
    ['finish', 'Normal', 'nonfoil'],
    ['foil', 'foil_etched', 'etched'],
    ['foil', 'Gilded Foil', 'foil'],
    ['foil', 'not foil', 'nonfoil'],
    ['etched', 'Gilded Foil', 'nonfoil'],
  ])('reads a %s column that holds "%s" as %s', (column, cell, finish) => {
    expect(getDetailsFromRow([cell], { [column]: 0 }).finish).toBe(finish);
  });

  it.each([
    ['NearMint', 'near mint'],
    ['heavily-played', 'heavily played'],
    ['Good (Lightly Played)', 'slightly played'],
    ['Near Mint (NM)', 'near mint'],
    ['PL', 'moderately played'],
    ['Poor', 'damaged'],
    ['PSA', undefined],
  ])('reads the condition "%s" as %s', (cell, condition) => {
    expect(getDetailsFromRow([cell], { condition: 0 }).condition).toBe(condition);
  });

  // A part above 12 must be a day: 28 makes 12/3 the 12th of March, while 30 in second place makes
  // 5/4 the 4th of May. A dot also puts the day first.
  it.each([
    [
      ['12/3/2025', '28/04/2025'],
      ['2025-03-12', '2025-04-28'],
    ],
    [
      ['5/4/2023', '6/30/2023', ''],
      ['2023-05-04', '2023-06-30', ''],
    ],
    [['03.05.2021'], ['2021-05-03']],
    [['12/03/2025'], ['12/03/2025']],
  ])('reads the dates of a column by each other: %j', (cells, dates) => {
    expect(
      withPlainDates(
        cells.map((cell) => [cell]),
        0,
      ).flat(),
    ).toEqual(dates);
  });
});
