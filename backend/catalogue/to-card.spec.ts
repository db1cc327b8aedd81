/*
 * Tests `toCard` on records that `convert` builds from just the fields a case is about. Most cases
 * concern what is derived rather than copied: defaults, mana values, types, names, related cards
 * and copy limits. Images are tested together with `withPictures`.
 */
import { buildBulkCard } from '#backend/testing';
import { withPictures } from '../pictures/picture-urls';
import type { BulkCard } from './bulk-card';
import { toCard } from './to-card';

/**
 * Throws on a skipped card, so that the cases needn't handle `undefined`. The default name fits
 * the two faces below.
 */
function convert(fields: Partial<BulkCard>) {
  const card = toCard(buildBulkCard({ name: 'Front // Back', ...fields }));
  if (!card) throw new Error('The card was skipped.');
  return card;
}

describe('toCard', () => {
  // The front has a mana value of 3: {X} counts 0, {2/G} counts 2 and {G} counts 1. The back has
  // no cost of its own.
  const card_faces = [
    {
      name: 'Front',
      mana_cost: '{X}{2/G}{G}',
      type_line: 'Legendary Snow Creature — Time Lord Elf',
      colors: ['G'],
    },
    { name: 'Back', mana_cost: '', type_line: 'Land', colors: [] },
  ];

  it('completes an old record, so that the application caches it', () => {
    expect(
      convert({ type_line: 'Creature — Bear', finishes: undefined, foil: true, nonfoil: false }),
    ).toMatchObject({
      finishes: ['foil'],
      all_parts: [],
      keywords: [],
      prices: {},
      purchase_uris: {},
      rulings: [],
      card_faces: [{ types: ['Creature'], subtypes: ['Bear'] }],
    });
  });

  it('takes what a two-sided card lacks from its front', () => {
    expect(convert({ layout: 'transform', card_faces })).toMatchObject({
      colors: ['G'],
      mana_cost: '{X}{2/G}{G}',
      card_faces: [
        { cmc: 3, supertypes: ['Legendary', 'Snow'], subtypes: ['Time Lord', 'Elf'] },
        { cmc: 3 },
      ],
    });
    // A modal back counts its own cost, here none, whereas the transform back above took the 3 of
    // its front.
    expect(convert({ layout: 'modal_dfc', card_faces }).card_faces[1]?.cmc).toBe(0);
    // With no oracle id on the record itself, it must come from the first side, and the doubled
    // name must shrink to one.
    const side = { name: 'A', oracle_id: 'card', cmc: 2 };
    expect(
      convert({
        layout: 'reversible_card',
        name: 'A // A',
        oracle_id: undefined,
        card_faces: [side, side],
      }),
    ).toMatchObject({ name: 'A', oracle_id: 'card', cmc: 2 });
  });

  it('gives an image to each side, not to each face', () => {
    const pictured = (layout: string) =>
      withPictures(convert({ layout, card_faces }), 'drawn').card_faces.map(
        (face) => !!face.image_uris,
      );
    // Both faces of an adventure are printed on the same side, so only the first has a picture.
    expect(pictured('adventure')).toEqual([true, false]);
    expect(pictured('transform')).toEqual([true, true]);
  });

  it('names emblems among the related cards, and the card itself only in a meld', () => {
    const part = (id: string, component: string, type_line = 'Creature') => ({
      id,
      component,
      name: id,
      type_line,
    });
    const componentsOf = (...all_parts: ReturnType<typeof part>[]) =>
      convert({ id: 'self', all_parts }).all_parts.map(({ component }) => component);
    // The card's own entry goes, and the other turns from a combo piece into an emblem because of
    // its type line.
    expect(
      componentsOf(part('self', 'combo_piece'), part('other', 'combo_piece', 'Emblem — Ajani')),
    ).toEqual(['emblem']);
    expect(componentsOf(part('self', 'meld_part'))).toEqual(['meld_part']);
  });

  // -1 stands for any number of copies, `undefined` for a card that sets no limit itself.
  it.each([
    [{ type_line: 'Basic Land — Forest' }, -1],
    [{ oracle_text: 'A deck can have any number of cards named Rats.' }, -1],
    [{ oracle_text: 'A deck can have up to seven cards named Dwarves.' }, 7],
    [{}, undefined],
  ])('reads the limit of copies from %j', (fields, limit) => {
    expect(convert(fields).max_quantity).toBe(limit);
  });
});
