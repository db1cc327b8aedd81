/*
 * Keeps the user's place in the rules in the query store and derives from the loaded document the
 * lines that fit the filter term. A rule number given to openTerm() is parked until the document
 * is there; an effect then turns it into a topic and subtopic. Moves between levels run through
 * two timers, one before the level changes and one before the scroll position is set.
 */
import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { combineLatest } from 'rxjs';
import { RulesDataService } from '#cards/core';
import { transaction } from '#platform';
import { ScopedTimer } from '#ui';
import type { RulesSearchState } from '../global-search-state';
import { SearchState } from '../search-state';
import { matchRules } from './match-rules';

/** Lets the tapped row show its ripple before it goes. */
const LEVEL_DELAY_MS = 250;
const SCROLL_DELAY_MS = 100;

/** Where the user is in the rules, and which lines the term leaves. */
@Injectable()
export class RulesSearch {
  private readonly state = inject(SearchState);
  private readonly rules = inject(RulesDataService);
  private readonly levelChange = new ScopedTimer();
  private readonly scrolling = new ScopedTimer();
  /** A rule number that waits for the document. */
  private readonly wanted = signal('');
  private readonly isNeeded = computed(() => this.state.segment() === 'rules' || !!this.wanted());

  /**
   * Undefined params keep the resource idle, so nothing loads until the rules segment is open or a
   * rule number waits.
   */
  readonly document = rxResource({
    params: () => (this.isNeeded() ? true : undefined),
    stream: () =>
      combineLatest({ data: this.rules.rulesData$, metadata: this.rules.rulesMetadata$ }),
  });
  /**
   * value() throws while the resource is in error, so hasValue() is asked first.
   */
  private readonly loaded = computed(() =>
    this.document.hasValue() ? this.document.value() : undefined,
  );
  private readonly data = computed(() => this.loaded()?.data);

  readonly place = this.state.store.query.signal('rules');
  readonly effective = computed(() => this.loaded()?.metadata.effective);
  readonly matches = computed(() => {
    const data = this.data();
    return data && matchRules(data, this.state.filterTerm());
  });

  constructor() {
    effect(() => {
      // Both signals are read before the guard, so the effect tracks both and runs again whichever
      // arrives last.
      const [number, data] = [this.wanted(), this.data()];
      if (!number || !data) return;
      // updateRulesUI() reads the place that it changes; untracked keeps the effect from depending
      // on it.
      untracked(() =>
        transaction(() => {
          this.wanted.set('');
          this.updateRulesUI({
            topicId: this.rules.getTopicIdForTerm(data, number) ?? null,
            subtopicId: this.rules.getSubTopicIdForTerm(data, number) ?? null,
            prevPosition: 0,
          });
          this.state.updateFilterTerm(this.rules.isRuleIdTermSuffixed(number) ? number : '');
        }),
      );
    });
  }

  /** A rule number such as "702.19b" opens its place in the rules; any other term is searched. */
  openTerm(term: string): void {
    if (this.rules.isRuleIdTerm(term)) this.wanted.set(term);
    else this.state.updateFilterTerm(term);
  }

  updateRuleTopicId(topicId: string | null): void {
    this.changeLevel(() => ({ topicId, subtopicId: null, prevPosition: 0 }), 0);
  }

  updateRuleSubTopicId(subtopicId: string | null, position: number): void {
    // The scroll position is read when the timer fires, just before the list is replaced, so that
    // goUp() can return to it.
    this.changeLevel(() => ({ subtopicId, prevPosition: this.state.scrollPosition() }), position);
  }

  goUp(): void {
    const { subtopicId, prevPosition = 0 } = this.place();
    if (subtopicId) this.updateRuleSubTopicId(null, prevPosition);
    else this.updateRuleTopicId(null);
  }

  private changeLevel(next: () => RulesSearchState, position: number): void {
    this.levelChange.start(LEVEL_DELAY_MS, () => {
      this.updateRulesUI(next());
      this.scrolling.start(SCROLL_DELAY_MS, () => this.state.scrollTo(position));
    });
  }

  private updateRulesUI(fields: RulesSearchState): void {
    // Fields left out keep their value: opening a subtopic does not name the topic, so it stays.
    this.state.store.update({ rules: { ...this.place(), ...fields } });
  }
}
