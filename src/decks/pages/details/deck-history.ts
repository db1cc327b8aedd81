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
  hasSideboard,
} from '#decks/core';
import { transaction } from '#platform';
import { ignoreCancel, PromptsService } from '#ui';
import { equal } from '#util';
import { DeckDraft, type PickedChange } from './deck-draft';
import {
  changesIdeasToo,
  haveSameCards,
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

  /**
   * The entry whose cards the deck has: the one that it was last taken back to, or else the newest.
   * None while the deck has been edited since.
   */
  readonly currentId = computed(() => {
    const [saved, deck, entries] = [this.draft.saved(), this.draft.deck(), this.entries() ?? []];
    const wentBackTo = this.draft.ui()?.previewChangeId;
    const index = wentBackTo ? entries.findIndex(({ id }) => id === wentBackTo) : 0;
    const entry = entries[index];
    if (!saved || !deck || !entry || this.obstacle()) return undefined;
    // Going back may have kept the ideas.
    const isCurrent = haveSameCards(versionAt(saved, entries, index), deck, {
      skipIdeas: !!wentBackTo,
    });
    return isCurrent ? entry.id : undefined;
  });
  private readonly index = computed(
    () => this.entries()?.findIndex(({ id }) => id === this.openId()) ?? -1,
  );
  readonly opened = computed(() => this.entries()?.[this.index()]);

  private readonly version = computed(() => this.replay());
  /** What going back to the open entry would change. Nothing while there is an obstacle. */
  readonly difference = computed((): DeckDiff | undefined => {
    const version = this.version();
    return version && DeckPatch.diff(version, this.draft.deck());
  });
  readonly canApplyChanges = computed(() => {
    const countsSideboard = hasSideboard(this.draft.deck());
    return ALL_ZONES.some(
      (zone) => (countsSideboard || zone !== 'sb') && this.difference()?.[zone]?.length,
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
    const question = { message, cancelLabel: 'Cancel' };
    if (this.hasEditsToLose() && !(await wasAnswered(this.prompts.verifyProceed(question)))) return;
    let keepIdeas = false;
    if (changesIdeasToo(saved, version)) {
      const choice = this.prompts.promptChoice({
        header: 'Revert changes to Ideas?',
        message: 'Pressing "No" will keep your current Ideas list unchanged.',
        buttons: [
          { text: 'No', handler: () => void (keepIdeas = true) },
          { text: 'Yes', role: 'default' },
        ],
      });
      if (!(await wasAnswered(choice))) return;
    }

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
}

/** False for a dialog that was cancelled, as by Escape. */
async function wasAnswered(question: Promise<void>): Promise<boolean> {
  return !!(await question.then(() => true, ignoreCancel));
}
