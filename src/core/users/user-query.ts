import { inject, Service } from '@angular/core';
import { distinctUntilChanged, filter, map, type Observable } from 'rxjs';
import { Query } from '#platform';
import { equal, shareDistinct } from '#util';
import { holdSameSettings } from './preference-copies';
import {
  type ImageCacheFeature,
  type ImageCacheMode,
  INITIAL_IMAGE_CACHE,
  type UserState,
  UserStore,
} from './user-store';

@Service()
export class UserQuery extends Query<UserState> {
  /** The stamp alone is no change: it moves on with each write to the account. */
  readonly selectPreferences$ = this.select('prefs').pipe(
    filter(Boolean),
    shareDistinct(holdSameSettings),
  );

  readonly selectImageCacheSettings$ = this.select(
    ({ settings }) => settings.imageCache ?? INITIAL_IMAGE_CACHE,
  ).pipe(shareDistinct(equal));

  constructor() {
    super(inject(UserStore));
  }

  /** The image cache mode of a feature. Without a feature, the mode that was set last. */
  selectImageCacheFeatureMode$(feature?: ImageCacheFeature): Observable<ImageCacheMode> {
    return this.selectImageCacheSettings$.pipe(
      map(({ features }) => features.find((entry) => entry.includes(feature ?? ''))),
      map((entry) => (entry?.replace(/.*_/, '') ?? 'none') as ImageCacheMode),
      distinctUntilChanged(),
    );
  }

  selectImageCacheEnabled(
    feature?: ImageCacheFeature,
    { modes }: { modes?: readonly ImageCacheMode[] } = {},
  ): Observable<boolean> {
    return this.selectImageCacheFeatureMode$(feature).pipe(
      map((mode) => mode !== 'none' && (!modes?.length || modes.includes(mode))),
      distinctUntilChanged(),
    );
  }
}
