import { getDetailsFromRow } from './get-details-from-row';

describe('getDetailsFromRow', () => {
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
    ['Played', undefined],
  ])('reads the condition "%s" as %s', (cell, condition) => {
    expect(getDetailsFromRow([cell], { condition: 0 }).condition).toBe(condition);
  });
});
