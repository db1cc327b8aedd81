/*
 * Lays out a deck's fields as rows, for a form that its host owns. The form comes in as an input
 * and edits go out as events, so no copy of it is kept here. The option lists are reduced to plain
 * values for the rows, and the lookup functions turn a value back into the name to show.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { closeCircleOutline, listCircleOutline } from 'ionicons/icons';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { IconRowComponent, TagComponent, TagsRowComponent } from '#decks/components';
import { BRACKET_OPTIONS, DeckTagsService, FORMATS_LIST, formatTagName } from '#decks/core';
import { signalOf } from '#platform';
import { ChoiceRowComponent, TextRowComponent, ToggleRowComponent, TourStepDirective } from '#ui';
import { Sort } from '#util';
import { type DeckForm, hasBracket, MAX_DESCRIPTION_LENGTH } from './deck-form';

/** The rows from a deck's name to its tags, for a new deck and for the details of a stored one. */
@Component({
  selector: 'app-deck-form-rows',
  imports: [
    ChoiceRowComponent,
    IconRowComponent,
    IonIcon,
    TagComponent,
    TagsRowComponent,
    TextRowComponent,
    ToggleRowComponent,
    TourStepDirective,
  ],
  templateUrl: './deck-form-rows-component.html',
  styleUrl: '../side-page.css',
  styles: 'ion-icon { font-size: 18px; vertical-align: -4px }',
})
export class DeckFormRowsComponent {
  readonly form = input.required<DeckForm>();
  readonly isNew = input(false, { transform: booleanAttribute });

  readonly edited = output<DeckForm>();
  readonly chooseIcon = output();
  /** Enter was pressed in the name. */
  readonly submitted = output();

  private readonly access = inject(AccessService);
  private readonly tags = inject(DeckTagsService);
  private readonly tagPrefs = signalOf(this.tags.getAll$());

  protected readonly maxDescriptionLength = MAX_DESCRIPTION_LENGTH;
  /**
   * Sorting a copy keeps the shared list in its own order, whatever the sort does to its argument.
   */
  protected readonly formats = Sort.asc([...FORMATS_LIST], 'name').map(({ value }) => value);
  protected readonly brackets = BRACKET_OPTIONS.map(({ value }) => value);
  protected readonly formatName = (format: string) => nameIn(FORMATS_LIST, format);
  protected readonly bracketName = (tier: string) => nameIn(BRACKET_OPTIONS, tier);
  protected readonly formatTagName = formatTagName;
  /**
   * An arrow function keeps `this` when the check is handed on as a value.
   */
  protected readonly verifyTag = (text: string) => this.tags.isValidTagName(text);

  protected readonly hasBracket = computed(() => hasBracket(this.form()));
  protected readonly canUseInventory = computed(() =>
    this.access.can(ACCESS_ACTIONS.decks.USE_AS_INVENTORY),
  );
  protected readonly recentTags = computed(() => {
    // The value is dropped on purpose: reading the signal makes this run again when the tag
    // preferences emit, and not only when the form changes.
    this.tagPrefs();
    return this.tags.getRecentTags({ tags: this.form().tags });
  });

  constructor() {
    addIcons({ closeCircleOutline, listCircleOutline });
  }
}

/**
 * A value that is not among the options is shown as it is: with only 'a' listed, 'b' gives 'b'.
 * The match is strict, so `wanted` has to be a string like the listed values.
 */
function nameIn(options: readonly { name: string; value: string }[], wanted: string): string {
  return options.find(({ value }) => value === wanted)?.name ?? wanted;
}
