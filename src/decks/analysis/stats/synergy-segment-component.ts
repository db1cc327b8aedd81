/*
 * Fetches the synergies known among a deck's cards and shows them as two lists, split by the sign
 * of their score. Card ids, the two filter modes and a retry counter flow into one stream, whose
 * latest state lands in `outcome`; the lists and the note about few results derive from that.
 * Adding and editing are left to the parent through the two outputs.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import {
  catchError,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  type Observable,
  of,
  startWith,
  switchMap,
  throttleTime,
} from 'rxjs';
import { type SynergyQueryOptions, SynergyQueryService } from '#cards/components';
import type { CardSynergy } from '#cards/core';
import { CollectionService } from '#collection/core';
import { DelayPipe, LoadingSpinnerComponent, RequestFailedComponent } from '#ui';
import { equal } from '#util';
import type { SynergyFilter } from '../scores/synergy-filter';
import { SynergyRowsComponent } from './synergy-rows-component';

/**
 * An array is an answer, even when empty, and a string is a state without data. Code that needs
 * the entries can therefore tell them apart with `typeof`.
 */
type Outcome = CardSynergy[] | 'loading' | 'failed';

/**
 * Least time in milliseconds between two changes of the card ids that are passed on. The first
 * passes at once and the last one within the window follows at its end, so the final deck is not
 * missed.
 */
const THROTTLE_MS = 1500;
/**
 * Inclusive upper limit for the note: 1 to 4 synergies show it, 5 do not.
 */
const FEW = 4;

/** The users' ratings among a deck's cards. It asks for them when it is built. */
@Component({
  selector: 'qv-stats-synergy',
  imports: [
    AsyncPipe,
    DelayPipe,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    RequestFailedComponent,
    SynergyRowsComponent,
  ],
  template: `
    <div class="quiet invitation">
      <p>Adding synergies contributes to your deck synergy scores and statistics across Quivane.</p>
      <ion-button size="small" [disabled]="!canAdd()" (click)="add.emit()">
        <ion-icon slot="start" name="add" aria-hidden="true" />
        Add synergy
      </ion-button>
    </div>
    @if (outcome() === 'failed') {
      <qv-request-failed compact (retry)="attempt.set(attempt() + 1)" />
    } @else if (outcome() === 'loading') {
      @if (true | delay: 250 | async) {
        <qv-loading-spinner />
      }
    } @else {
      @for (list of lists(); track list.title) {
        <h3>{{ list.title }}</h3>
        @if (list.entries.length) {
          <qv-synergy-rows
            [editable]="true"
            [synergies]="list.entries"
            (scoreClicked)="edit.emit($event)"
          />
        } @else {
          <p class="quiet">
            <b>{{ list.none }}</b> Be the first to add one. This contributes to scores for ALL
            decks.
          </p>
        }
      }
      @if (areFew()) {
        <h3>Note:</h3>
        <p class="quiet">
          <b>Few synergies detected.</b> Take a moment to add some synergies for cards in your deck.
        </p>
      }
    }
  `,
  styleUrl: './stats.css',
  styles: `
    .invitation {
      text-align: center;
    }
    qv-loading-spinner {
      display: flex;
      justify-content: center;
      margin-block: var(--q-8);
    }
  `,
})
export class SynergySegmentComponent {
  readonly oracleIds = input.required<readonly string[]>();
  readonly filter = input.required<SynergyFilter>();
  readonly canAdd = input(false);
  readonly add = output();
  readonly edit = output<CardSynergy>();

  private readonly collection = inject(CollectionService);
  private readonly queries = inject(SynergyQueryService);

  /**
   * Only the change counts, not the number. Each retry raises it by one, because setting a signal
   * to an equal value would not emit and no new query would start.
   */
  protected readonly attempt = signal(0);
  /**
   * The short debounce merges inputs that change together, such as both filter modes, into one
   * query. `switchMap` then abandons the query for outdated inputs. Fewer than two ids give an
   * empty answer without a request, since a combination needs at least two cards. The modes are
   * wrapped in `computed` so that a new filter object with the same modes does not ask again.
   */
  protected readonly outcome = toSignal(
    combineLatest([
      toObservable(this.oracleIds).pipe(
        throttleTime(THROTTLE_MS, undefined, { leading: true, trailing: true }),
      ),
      toObservable(computed(() => this.filter().collectionMode())),
      toObservable(computed(() => this.filter().deckMode())),
      toObservable(this.attempt),
    ]).pipe(
      debounceTime(10),
      switchMap(([deckOracleIds, collectionMode, deckMode]) =>
        deckOracleIds.length < 2 ? of([]) : this.query({ deckOracleIds, collectionMode, deckMode }),
      ),
    ),
    { initialValue: 'loading' },
  );

  /**
   * Reads as empty while loading or after a failure, which lets the values derived from it work
   * with an array throughout.
   */
  private readonly synergies = computed(() => {
    const outcome = this.outcome();
    return typeof outcome === 'string' ? [] : outcome;
  });
  /**
   * Zero is excluded because the lists already say that nothing was found.
   */
  protected readonly areFew = computed(
    () => this.synergies().length > 0 && this.synergies().length <= FEW,
  );
  /**
   * Rendered only once an array has arrived, so an empty list here means no ratings of that kind,
   * not ratings still to come.
   */
  protected readonly lists = computed(() => [
    {
      title: 'Synergies:',
      none: 'No positive synergies detected.',
      entries: this.synergies().filter(({ score }) => score >= 0),
    },
    {
      title: 'Anti-Synergies:',
      none: 'No anti-synergies detected.',
      entries: this.synergies().filter(({ score }) => score <= 0),
    },
  ]);

  /**
   * Emits 'loading' first and then the result or 'failed'. For the mode 'mine' it stays subscribed
   * to the collection and runs through these states again when the owned cards change.
   */
  private query(options: SynergyQueryOptions): Observable<Outcome> {
    // Errors are caught inside the single request. If one reached the outer stream, that stream
    // would end and the retry button could no longer start anything. `more` is spread last, so its
    // values win over the basic options.
    const ask = (more?: SynergyQueryOptions) =>
      this.queries.querySynergiesByMode({ ...options, ...more }).pipe(
        catchError(() => of<Outcome>('failed')),
        startWith<Outcome>('loading'),
      );
    if (options.collectionMode !== 'mine') return ask();
    // Ids are compared by content, so a new array with the same cards does not repeat the request.
    // When they do differ, the request for the previous collection is dropped.
    return this.collection.query.selectOracleIds$({ type: 'haves' }).pipe(
      distinctUntilChanged<string[]>(equal),
      switchMap((owned) => ask({ collectionOracleIds: owned, requiredIds: options.deckOracleIds })),
    );
  }
}
