import { inject, Service } from '@angular/core';
import { combineLatest, map } from 'rxjs';
import { EntityQuery } from '#platform';
import { shareDistinct } from '#util';
import type { Article } from '../content-records';
import { type ContentState, ContentStore } from './content-store';

@Service()
export class ContentQuery extends EntityQuery<Article, ContentState> {
  /** The stored articles without those that the user has reported. */
  readonly selectVisibleArticles$ = combineLatest([
    this.selectAll(),
    this.select(({ articles }) => articles.flagged).pipe(map((ids) => new Set(ids))),
  ]).pipe(
    map(([articles, flagged]) => articles.filter(({ id }) => !flagged.has(id.trim()))),
    shareDistinct(),
  );

  readonly selectUI$ = this.select('ui').pipe(shareDistinct());

  /** The featured items that had not expired when the list last changed; no list before a load. */
  readonly selectFeaturedContent$ = this.select('featuredContent').pipe(
    map((items) => items?.filter(({ expires }) => new Date(expires).getTime() > Date.now())),
    shareDistinct(),
  );

  constructor() {
    super(inject(ContentStore));
  }
}
