import { inject, Service } from '@angular/core';
import {
  catchError,
  concatMap,
  defer,
  firstValueFrom,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
  tap,
} from 'rxjs';
import { ApiUtil, CacheService, RestApi } from '#core';
import { Objects, shareDistinct } from '#util';
import type { RulesData, RulesDocument, RulesGlossary, RulesMetadata } from './rules-document';
import * as lookups from './rules-lookups';
import { RulesServiceAddress } from './rules-module';

const DOCUMENT_KEY = 'qv_magic_rules_data';
const DATE_KEY = 'qv_magic_rules_data_updated';
const GLOSSARY_KEY = 'qv_magic_rules_glossary';

const DAY = 86_400;
const YEAR = 365 * DAY;

interface UpdateCheck {
  required: boolean;
  /** The server's date, which a downloaded document keeps as the checksum of its cache entry. */
  version?: string;
}

/** The rules of the game and their glossary, kept on the device until the server has newer ones. */
@Service()
export class RulesDataService {
  private readonly api = new RestApi(RulesServiceAddress);
  private readonly cache = inject(CacheService);
  private readonly checked = this.checkForUpdate();

  /** The stored document, and after it a downloaded one if the stored one is out of date. */
  readonly rawData$ = defer(() => this.loadDocument()).pipe(
    switchMap((documents$) => documents$),
    shareDistinct(),
  );
  readonly rulesData$ = this.getRulesData().pipe(shareDistinct());
  readonly rulesMetadata$ = this.getRulesMetadata().pipe(shareDistinct());
  readonly rulesGlossary$ = this.getRulesGlossary().pipe(shareDistinct());

  readonly findAllRulesMatching = lookups.findAllRulesMatching;
  readonly findAllSubTopicsMatching = lookups.findAllSubTopicsMatching;
  readonly findAllTopicsMatching = lookups.findAllTopicsMatching;
  readonly getAllSubTopicIds = lookups.getAllSubTopicIds;
  readonly getAllTopicIds = lookups.getAllTopicIds;
  readonly getGlossary = lookups.getGlossary;
  readonly getKeywordDefinition = lookups.getKeywordDefinition;
  readonly getParentTopicBySubTopicId = lookups.getParentTopicBySubTopicId;
  readonly getSubTopicById = lookups.getSubTopicById;
  readonly getSubTopicIdForTerm = lookups.getSubTopicIdForTerm;
  readonly getSubTopicIds = lookups.getSubTopicIds;
  readonly getTopicIdForTerm = lookups.getTopicIdForTerm;
  readonly isRuleIdTerm = lookups.isRuleIdTerm;
  readonly isRuleIdTermSuffixed = lookups.isRuleIdTermSuffixed;
  readonly isRuleLink = lookups.isRuleLink;

  getRawData(): Observable<RulesDocument> {
    return this.rawData$;
  }

  getRulesData(): Observable<RulesData> {
    return this.rawData$.pipe(
      map(({ metadata: _, ...topics }) => Objects.deleteNils(topics) as RulesData),
    );
  }

  getRulesMetadata(): Observable<RulesMetadata> {
    return this.rawData$.pipe(
      map(({ metadata }) => metadata ?? { effective: null, updated: null }),
    );
  }

  /** Has a cache entry of its own, so that a card's keywords never wait for the whole document. */
  getRulesGlossary(): Observable<RulesGlossary | null> {
    const extracted$ = this.rulesData$.pipe(
      map(lookups.getGlossary),
      tap(
        (glossary) => void this.cache.saveItem(GLOSSARY_KEY, glossary, { ttl: YEAR }).catch(ignore),
      ),
    );
    return defer(async () => {
      const { required } = await this.checked;
      return required ? null : this.cache.getItem<RulesGlossary>(GLOSSARY_KEY).catch(ignore);
    }).pipe(switchMap((stored) => (stored ? of(stored) : extracted$)));
  }

  /** When the server's rules last changed. It is asked once a day at most. */
  getRulesDataUpdated(): Observable<Date> {
    // Read before it is cached: a sign-in page of a hotel network is no date.
    const asked$ = this.api
      .text('GET', ['rules', 'updated'])
      .pipe(map((text) => new Date(text?.trim() || Date.now()).toISOString()));
    return defer(() =>
      this.cache.getOrSetItem(DATE_KEY, () => firstValueFrom(asked$), { ttl: DAY }),
    ).pipe(map((date) => new Date(date)));
  }

  /** Decided once in a run. False when the server can't be asked. */
  async isRulesDataUpdateRequired(): Promise<boolean> {
    return (await this.checked).required;
  }

  private async checkForUpdate(): Promise<UpdateCheck> {
    const date = await firstValueFrom(this.getRulesDataUpdated()).catch(ignore);
    if (!date) return { required: false };
    const version = date.toISOString();
    const stored = await this.cache.getRawItem(DOCUMENT_KEY).catch(ignore);
    return { required: stored?.checksum !== version, version };
  }

  private async loadDocument(): Promise<Observable<RulesDocument>> {
    const { required, version } = await this.checked;
    const downloaded$ = this.api
      .get<RulesDocument>(['rules'])
      .pipe(concatMap((document) => this.keep(document, version)));

    const stored = await this.cache.peekItem<RulesDocument>(DOCUMENT_KEY);
    if (!stored) return downloaded$;
    if (!required && !stored.expired) return of(stored.value);
    return downloaded$.pipe(
      catchError(ApiUtil.handleError('getRules', ignore)),
      startWith(stored.value),
    );
  }

  private async keep(document: RulesDocument, checksum?: string): Promise<RulesDocument> {
    await Promise.allSettled([
      this.cache.removeItem(GLOSSARY_KEY),
      this.cache.saveItem(DOCUMENT_KEY, document, { ttl: YEAR, checksum }),
    ]);
    return document;
  }
}

/** The cache and the date only save downloads; the rules can be shown without them. */
function ignore(): null {
  return null;
}
