/*
 * Checks how the synergy query narrows its cards and how a synergy row is drawn. The query cases
 * call the service directly on the test core with its mocked HTTP, while the row is rendered
 * inside a small host whose score can change between assertions.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { buildCard } from '#cards/core/testing';
import { provideTestCore, mockHttp } from '#core/testing';
import { render } from '#ui/testing';
import { menuBench } from '../testing/menu-bench';
import { CardSynergyListItemComponent } from './card-synergy-list-item-component';
import { SynergyQueryService } from './synergy-query-service';

function service() {
  TestBed.configureTestingModule({ providers: provideTestCore() });
  return TestBed.inject(SynergyQueryService);
}

// With both modes on, the deck list d, c, b is filtered by the owned a, b, c, which leaves c, b in
// the order of the deck. A mode other than 'mine' sets no limit, and without either limit `strict`
// is false.
it.each([
  ['mine', 'deck', ['c', 'b'], true],
  ['mine', undefined, ['a', 'b', 'c'], true],
  ['other', 'deck', ['d', 'c', 'b'], true],
  [undefined, 'all', [], false],
])('synergies of the modes %s and %s keep to %j', (collectionMode, deckMode, withIds, strict) => {
  const lists = {
    collectionOracleIds: ['a', 'b', 'c'],
    deckOracleIds: ['d', 'c', 'b'],
    requiredIds: ['', 'r', null],
  };
  expect(service().parseOptions({ collectionMode, deckMode, ...lists })).toStrictEqual({
    withIds,
    withoutIds: [],
    requiredIds: ['r'],
    populate: true,
    strict,
    orderBy: 'score',
  });
});

// The empty id returns before the client is called, so no request is left pending.
it('asks for no synergies without a card', async () => {
  expect(await firstValueFrom(service().queryCardSynergiesByMode(''))).toEqual([]);
  expect(mockHttp.pending()).toEqual([]);
});

@Component({
  imports: [CardSynergyListItemComponent],
  template: `<qv-card-synergy-list-item
    [synergy]="{ oracle_ids: [], cards, score: score() }"
    [source]="cards[1]"
  />`,
})
class Host {
  readonly cards = ['A', 'B', 'C'].map((name) => buildCard({ name }));
  readonly score = signal(0);
}

// The source is `cards[1]`, so B is missing from the names. A score of 0 still gets a plus sign.
it('a synergy row leaves out its source and signs its score', async () => {
  await menuBench();
  const { host, texts } = render(Host);
  expect(texts('qv-card-name')).toEqual(['A', 'C']);
  expect(texts('.score')).toEqual(['+0.0']);
  host.score.set(-1.5);
  expect(texts('.score')).toEqual(['-1.5']);
});
