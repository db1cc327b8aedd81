/*
 * Shows one level of the rules at a time, as the place held by RulesSearch decides. The matches
 * from there already carry the filter term, so the lists here are plain lookups in one nested map:
 * topics, then the open topic, then its open subtopic. Retrying reloads the shared document.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { addIcons } from 'ionicons';
import { arrowBack, close } from 'ionicons/icons';
import {
  CardGroupHeaderComponent,
  type EndedSearch,
  EndOfResultsComponent,
} from '#cards/components';
import {
  DayPipe,
  LoadingSpinnerComponent,
  RequestFailedComponent,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { SearchState } from '../search-state';
import { badgeOf, topicEntries } from './match-rules';
import { RulesSearch } from './rules-search';

/** The rules, level by level: topics, the subtopics of one, and the lines of one of those. */
@Component({
  selector: 'app-rules-segment',
  imports: [
    CardGroupHeaderComponent,
    DayPipe,
    EndOfResultsComponent,
    IonButton,
    IonIcon,
    IonItem,
    LoadingSpinnerComponent,
    RequestFailedComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './rules-segment-component.html',
  styleUrls: ['./segment.css', './rules-segment-component.css'],
})
export class RulesSegmentComponent implements EndedSearch {
  protected readonly state = inject(SearchState);
  protected readonly rules = inject(RulesSearch);
  /**
   * The rows are rebuilt as new objects when the matches change; tracking by id lets the list
   * recognise them.
   */
  protected readonly trackById = (_index: number, { id }: { id: string }) => id;

  protected readonly topics = computed(() =>
    [...(this.rules.matches() ?? [])].map(([id, subtopics]) => {
      const entries = this.state.isTermEmpty() ? [] : topicEntries(subtopics);
      const badge = entries.length ? badgeOf(entries.length) : '';
      return { id, badge, shownEntries: id.toLowerCase() === 'glossary' ? entries : [] };
    }),
  );
  /**
   * Undefined without an open topic, and also when the term has left that topic no lines. Both
   * lists below are then empty.
   */
  private readonly openTopic = computed(() =>
    this.rules.matches()?.get(this.rules.place().topicId ?? ''),
  );
  /**
   * A single line gets no badge; 2 lines give "2" and 51 give "50 +".
   */
  protected readonly subtopics = computed(() =>
    [...(this.openTopic() ?? [])].map(([id, { length }]) => ({
      id,
      badge: length > 1 ? badgeOf(length) : '',
    })),
  );
  protected readonly lines = computed(
    () => this.openTopic()?.get(this.rules.place().subtopicId ?? '') ?? [],
  );
  /**
   * Asks the open level alone: a term found in another topic still counts as no result inside this
   * one.
   */
  protected readonly hasResults = computed(() => {
    const { topicId, subtopicId } = this.rules.place();
    const shown = !topicId ? this.topics() : subtopicId ? this.lines() : this.subtopics();
    return shown.length > 0;
  });

  constructor() {
    addIcons({ arrowBack, close });
  }

  retry(): void {
    this.rules.document.reload();
  }

  resetSearch(focus: boolean): void {
    this.state.resetSearch(focus);
  }
}
