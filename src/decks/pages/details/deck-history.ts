import {
  computed,
  effect,
  inject,
  Injectable,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { isUnsent, SyncState } from '#core';
import {
  ALL_ZONES,
  areDecksDifferent,
  type Deck,
  type DeckDiff,
  type DeckDiffField,
  DeckPatch,
  DecksService,
  DeckSync,
  isCommanderDeck,
} from '#decks/core';
import { transaction } from '#platform';
import { ignoreCancel, type PromptOptions, PromptsService } from '#ui';
import { equal } from '#util';
import { DeckDraft, type PickedChange } from './deck-draft';
import {
  changesIdeasToo,
  type HistoryEntry,
  toHistory,
  versionAt,
  withCardsOf,
} from './deck-versions';

/** Why the history can't be replayed over the saved copy at present. */
export type HistoryObstacle = 'unsent' | 'reloading' | 'behind';

/** The saved versions of the details page's deck, the one that is open, and the ways back to it. */
@Injectable()
export class DeckHistory {
  private readonly decks = inject(DecksService);
  private readonly draft = inject(DeckDraft);
  private readonly prompts = inject(PromptsService);
  private readonly sync = inject(DeckSync);
  private readonly openId = signal<string | undefined>(undefined);
  /** The deck as the last going back left it. */
  private leftAs?: Deck;

  private readonly syncPoint = computed(
    () => {
      const { id, created, version: savedVersion } = this.draft.saved() ?? {};
      // A save from this device gives its version to the deck, and leaves the head's as it was.
      const version = Math.max(savedVersion ?? 0, this.draft.deck()?.version ?? 0);
      return id ? { id, version, created, state: this.draft.ui()?.syncState } : undefined;
    },
    { equal },
  );
  private readonly request = rxResource({
    params: this.syncPoint,
    stream: ({ params }) =>
      this.decks.loadDeckChanges(params.id).pipe(map((changes) => toHistory(changes, params))),
  });

  /** Newest first. A list stays while the next one of the same deck is loading. */
  readonly entries = linkedSignal<
    { id?: string; list?: HistoryEntry[] },
    HistoryEntry[] | undefined
  >({
    source: () => ({
      id: this.draft.routed.id(),
      list: this.request.hasValue() ? this.request.value() : undefined,
    }),
    computation: ({ id, list }, previous) =>
      list ?? (id === previous?.source.id ? previous?.value : undefined),
  });
  readonly hasFailed = computed(() => this.request.status() === 'error');

  readonly obstacle = computed((): HistoryObstacle | undefined => {
    const { state, version = 0 } = this.syncPoint() ?? {};
    if (isUnsent(state) && state !== SyncState.Obsolete) return 'unsent';
    if (this.request.status() !== 'resolved') return 'reloading';
    return (this.entries()?.[0]?.version ?? 0) > version ? 'behind' : undefined;
  });

  /** The entry whose version the deck was last taken back to, or else the newest. */
  readonly previewedId = computed(
    () => this.draft.ui()?.previewChangeId ?? this.entries()?.[0]?.id,
  );
  private readonly index = computed(
    () => this.entries()?.findIndex(({ id }) => id === this.openId()) ?? -1,
  );
  readonly opened = computed(() => this.entries()?.[this.index()]);

  private readonly version = computed(() => this.replay());
  /** What going back to the open entry would change. Nothing while there is an obstacle. */
  readonly difference = computed((): DeckDiff | undefined => {
    const version = this.version();
    if (!version) return undefined;
    return this.openId() === this.previewedId() ? {} : DeckPatch.diff(version, this.draft.deck());
  });
  readonly canApplyChanges = computed(() => {
    const hasSideboard = !isCommanderDeck(this.draft.deck());
    return ALL_ZONES.some(
      (zone) => (hasSideboard || zone !== 'sb') && this.difference()?.[zone]?.length,
    );
  });

  constructor() {
    let syncedFor: string | undefined;
    effect(() => {
      const newest = this.entries()?.[0]?.id;
      if (this.obstacle() !== 'behind' || newest === syncedFor) return;
      syncedFor = newest;
      untracked(() => void this.sync.requestSync({ catchUp: true }));
    });
  }

  retry(): void {
    this.request.reload();
  }

  /** Opens an entry, or closes it if it is the open one. */
  previewChanges(id: string | undefined): void {
    this.openId.update((open) => (open === id ? undefined : id));
  }

  /** Takes one card or field from the open entry's version. */
  take(change: PickedChange): void {
    const source = 'field' in change ? this.replay(change.field) : this.version();
    if (source) this.draft.take(change, source, 'Applied');
  }

  /** Gives the deck the cards of the open entry's version, as an unsaved edit. */
  async applyChanges(): Promise<void> {
    const [entry, saved, version] = [this.opened(), this.draft.saved(), this.version()];
    if (!entry || !saved || !version) return;
    const message = 'Your current changes to this deck will be lost.';
    if (this.hasEditsToLose() && !(await this.ask({ message }))) return;
    const keepIdeas =
      changesIdeasToo(saved, version) &&
      !(await this.ask({
        header: 'Revert changes to Ideas?',
        message: 'Pressing "No" will keep your current Ideas list unchanged.',
        cancelLabel: 'No',
      }));

    // A sync may have brought another saved copy while the questions were open.
    const latest = this.draft.saved();
    if (latest?.id !== saved.id) return;
    transaction(() => {
      this.decks.restoreContent(withCardsOf(latest, version, { keepIdeas }));
      this.decks.setPreviewingChangeVersion(saved.id, entry.id);
    });
    this.leftAs = this.draft.deck();
  }

  private replay(field?: DeckDiffField): Deck | undefined {
    const [saved, entries, index] = [this.draft.saved(), this.entries(), this.index()];
    if (!saved || !entries || index < 0 || this.obstacle()) return undefined;
    return versionAt(saved, entries, index, field);
  }

  private hasEditsToLose(): boolean {
    const deck = this.draft.current();
    if (!deck || !this.draft.isDirty()) return false;
    return this.leftAs?.id !== deck.id || areDecksDifferent(this.leftAs, deck);
  }

  private async ask(options: PromptOptions): Promise<boolean> {
    const answer = this.prompts.verifyProceed({ cancelLabel: 'Cancel', ...options });
    return !!(await answer.then(() => true, ignoreCancel));
  }
}
