/*
 * Lets the user choose how cards are grouped by tag, which groups are shown and in what order. The
 * tags come from ActiveDeckService, while changes are written to the details of the deck input
 * through DecksService, so the two must be the same deck. Dragging and the keyboard both end in
 * move, and no order is kept in the component itself.
 */
import { afterNextRender, Component, computed, inject, Injector, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { ReorderEndCustomEvent } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonReorder } from '@ionic/angular/ion-reorder';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { addIcons } from 'ionicons';
import { reorderTwo } from 'ionicons/icons';
import { RESERVED_TAG, type TagGroupMode } from '#cards/core';
import { ActiveDeckService, type Deck, type DeckDetails, DecksService } from '#decks/core';
import { signalOf } from '#platform';
import {
  ChoiceRowComponent,
  DebouncedClickDirective,
  TitleCasePipe,
  ToggleRowComponent,
} from '#ui';

/** Groups a deck by the tags of its cards, and hides and orders those groups. */
@Component({
  selector: 'app-groups-segment',
  imports: [
    ChoiceRowComponent,
    DebouncedClickDirective,
    IonButton,
    IonIcon,
    IonReorder,
    IonReorderGroup,
    TitleCasePipe,
    ToggleRowComponent,
  ],
  templateUrl: './groups-segment-component.html',
  styleUrls: ['../side-page.css', './groups-segment-component.css'],
})
export class GroupsSegmentComponent {
  /** The active deck. */
  readonly deck = input.required<Deck>();

  private readonly active = inject(ActiveDeckService);
  private readonly injector = inject(Injector);
  protected readonly decks = inject(DecksService);

  private readonly groupByMode = signalOf(this.decks.query.selectGroupByMode$);
  protected readonly isByTags = computed(() => this.groupByMode() === 'tags');
  protected readonly tagsMode = signalOf(this.decks.query.selectGroupTagsMode$);
  protected readonly tagsModes: TagGroupMode[] = ['all', 'first group', 'first tag'];
  protected readonly untagged = RESERVED_TAG;
  protected readonly tags = toSignal(this.active.cardTagsOrdered$, { initialValue: [] });
  /**
   * The reserved tag stands for untagged cards and is left out: one tag of the user's plus the
   * reserved one gives 1.
   */
  protected readonly tagCount = computed(
    () => this.tags().filter((tag) => tag !== RESERVED_TAG).length,
  );
  /**
   * Undefined until the first value arrives, unlike the tags, which start as an empty list.
   */
  protected readonly shownTags = toSignal(this.active.cardTagsEnabled$);
  protected readonly entriesByTag = toSignal(this.active.cardTagsMap$);

  constructor() {
    addIcons({ reorderTwo });
  }

  /**
   * The map is copied whole because updateDetails replaces tagsEnabled as one field; with the new
   * tag alone, the settings of the others would be lost.
   */
  protected setGroupTagEnabled(tag: string, isShown: boolean): void {
    this.updateDetails({ tagsEnabled: { ...this.deck().details?.tagsEnabled, [tag]: isShown } });
  }

  protected setGroupTagsOrder({ detail }: ReorderEndCustomEvent): void {
    // Ionic leaves the elements alone: the rows follow the new order of the list.
    detail.complete(false);
    this.move(detail.from, detail.to);
  }

  protected moveByKey(event: Event, from: number, step: 1 | -1): void {
    // Keeps the key press from having a second effect, in the browser or in an outer handler.
    event.preventDefault();
    event.stopPropagation();
    this.move(from, from + step);
    // An element that is moved in the document loses the focus.
    const handle = event.target as HTMLElement;
    // The focus can return only after the rows are rendered in their new order. The injector is
    // passed because an event handler runs outside an injection context.
    afterNextRender(() => handle.focus(), { injector: this.injector });
  }

  private move(from: number, to: number): void {
    const tags = [...this.tags()];
    // A step above the first row or below the last ends here, so nothing is saved.
    if (from === to || to < 0 || to >= tags.length) return;
    // The inner splice runs first, so the target index applies to the shortened list: moving 0 to
    // 2 in [a, b, c] leaves [b, c] and then gives [b, c, a].
    tags.splice(to, 0, ...tags.splice(from, 1));
    this.updateDetails({ tags });
  }

  private updateDetails(fields: DeckDetails): void {
    const { id } = this.deck();
    // Starts from the stored details, not the input, and replaces only the given fields. A new tag
    // order thus leaves tagsEnabled as it is.
    const details = { ...this.decks.query.getEntity(id)?.details, ...fields };
    this.decks.updateDeck({ id, details });
  }
}
