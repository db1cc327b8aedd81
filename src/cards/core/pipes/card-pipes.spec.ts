/*
 * Checks the card pipes in two groups. The first calls `transform` directly on pipes built with
 * `new`, as these inject nothing. The second needs `TestBed`, because the population pipes inject
 * `CardPopulater`; a stub takes its place, and each test calls `setUp` for fresh call records.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, lastValueFrom, of, toArray } from 'rxjs';
import { CardPopulater } from '../database/card-populater';
import { buildCard, buildFace } from '../testing/card-fixtures';
import { CardFacesPipe } from './card-faces-pipe';
import { CardIsPipe, type CardIsOptions } from './card-is-pipe';
import { CardLanguagePipe } from './card-language-pipe';
import { CardPopulateListPipe } from './card-populate-list-pipe';
import { CardPopulatePipe } from './card-populate-pipe';

describe('card pipes', () => {
  // The two type lines share a word, which lets one fixture serve both the word tests and the test
  // for distinct values.
  const card_faces = ['Creature', 'Artifact Creature'].map((type_line) => buildFace({ type_line }));
  const twoFaced = buildCard({ card_faces });

  // Words match as parts of a line and in any case, so "creat" is found. Face 0 has no "Artifact",
  // which fails the test for all words but not the one with `any`. Once `arenaOnly` is given,
  // `types` is not read, so "Land" changes nothing.
  it.each<[CardIsOptions, boolean]>([
    [{ types: ['creat', 'Artifact'] }, true],
    [{ types: ['Creature', 'Artifact'], face: 0 }, false],
    [{ types: ['Creature', 'Artifact'], face: 0, any: true }, true],
    [{ arenaOnly: false, types: 'Land' }, true],
    [{}, false],
  ])('tests a card for %o', (options, expected) => {
    expect(new CardIsPipe().transform(twoFaced, options)).toBe(expected);
  });

  it('takes a card for digital-only unless another printing exists elsewhere', () => {
    const isDigital = (games_available?: string[]) =>
      new CardIsPipe().transform({ games: ['arena'], games_available }, { arenaOnly: true });
    expect([isDigital(), isDigital(['arena', 'paper'])]).toEqual([true, false]);
  });

  it('lists distinct face values, and names languages', () => {
    expect(new CardFacesPipe().transform(twoFaced, { property: 'types' })).toEqual([
      'Creature',
      'Artifact',
    ]);
    expect(new CardFacesPipe().transform(twoFaced, { property: 'oracle_text' })).toEqual([]);
    // `transform` can be passed on unbound because it doesn't use `this`. "constructor" shows that
    // only own keys of the language table count, not what objects inherit.
    expect([{ lang: 'zhs' }, 'ja', 'constructor'].map(new CardLanguagePipe().transform)).toEqual([
      'Chinese (Simplified)',
      'Japanese',
      'constructor',
    ]);
  });
});

describe('population pipes', () => {
  const stale = buildCard({ id: 'a', name: 'Stale' });
  const fresh = buildCard({ id: 'a', name: 'Fresh' });
  const ref = { id: 'a', name: 'Mine', quantity: 2 };

  // `populate` emits twice, first the stale card and then the fresh one, to imitate a refresh.
  // `get` knows just the id "a" and answers null for others.
  function setUp() {
    const populater = {
      get: vi.fn((id: string) => (id === 'a' ? of(stale) : of(null))),
      populate: vi.fn(() => of([stale], [fresh])),
    };
    TestBed.configureTestingModule({
      providers: [
        CardPopulatePipe,
        CardPopulateListPipe,
        { provide: CardPopulater, useValue: populater },
      ],
    });
    return {
      populater,
      one: TestBed.inject(CardPopulatePipe),
      list: TestBed.inject(CardPopulateListPipe),
    };
  }

  it('lets a reference win over a card at hand, but not over a fetched one', async () => {
    const { one } = setUp();
    const complete = (...args: Parameters<typeof one.transform>) =>
      firstValueFrom(one.transform(...args));
    // The name tells the paths apart: with a card at hand "Mine" stays, while a fetched card puts
    // "Stale" in its place unless `retainRefKeys` lists the name.
    expect(await complete(ref, { population: { a: fresh } })).toEqual({ ...fresh, ...ref });
    expect(await complete(ref, { defaultValues: { zone: 'main' } })).toEqual({
      ...stale,
      quantity: 2,
      zone: 'main',
    });
    expect(await complete(ref, { retainRefKeys: ['name'] })).toEqual({ ...stale, ...ref });
    expect(await complete({ id: 'unknown' })).toBeUndefined();
    expect(await complete(null)).toEqual({});
  });

  it('completes a list again when its cards are refreshed', async () => {
    const { list, populater } = setUp();
    const cards$ = list.transform([ref, { id: 'unknown' }], {
      property: 'refId',
      defaultValues: { quantity: 1, zone: 'sb' },
    });
    // Both emissions must come through. The reference's quantity of 2 beats the default of 1, the
    // zone comes from the defaults, and the unknown reference is gone.
    expect(await lastValueFrom(cards$.pipe(toArray()))).toEqual(
      [stale, fresh].map((card) => [{ ...card, quantity: 2, zone: 'sb' }]),
    );
    expect(populater.populate).toHaveBeenCalledWith(['a', 'unknown'], { property: 'id' });
  });

  it('asks for nothing when cards are at hand, or when told not to', async () => {
    const { list, populater } = setUp();
    // The population's key "x" matches no reference; the list pipe reads only the values, and the
    // card is found by its own id.
    expect(await firstValueFrom(list.transform([ref], { population: { x: fresh } }))).toHaveLength(
      1,
    );
    expect(await firstValueFrom(list.transform([ref], { populate: false }))).toEqual([]);
    expect(populater.populate).not.toHaveBeenCalled();
  });
});
