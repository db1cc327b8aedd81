/*
 * Shows a binder's basic settings as rows that are drawn from `values`, and passes each edit up
 * instead of applying it. An edit leaves through `changed` as an object with just the field that
 * was touched, so the parent has to merge it and hand the result back through `values`. The icon
 * takes a different path: the row only asks for one, and the parent finds the card.
 */
import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { closeCircleOutline, listCircleOutline } from 'ionicons/icons';
import { verifyTag } from '#cards/core';
import { type BinderLike, BindersClient } from '#collection/core';
import { IconRowComponent, TagsRowComponent } from '#decks/components';
import { ChoiceRowComponent, ToggleRowComponent, TourStepDirective } from '#ui';

/**
 * Serves both ways: as the full set of values coming in, and with a single field going out through
 * `changed`.
 */
export type BinderBasics = Pick<BinderLike, 'type' | 'inventoryEnabled' | 'featuredCard' | 'tags'>;

/** The rows that the forms of a new and of a stored binder share: type, inventory, icon and tags. */
@Component({
  selector: 'app-binder-basics',
  imports: [
    ChoiceRowComponent,
    IconRowComponent,
    IonIcon,
    TagsRowComponent,
    ToggleRowComponent,
    TourStepDirective,
  ],
  template: `
    @let binder = values();
    @let counts = binder.inventoryEnabled ?? true;
    <qv-choice-row
      tourStep="binder_choose_type"
      header="Binder type"
      placeholder="Select a binder type"
      [label]="typeLabel()"
      [subHeader]="typeExplanation"
      [options]="types"
      [value]="binder.type"
      (chosen)="changed.emit({ type: $event })"
    >
      Type
      <p>{{ typeExplanation }}</p>
    </qv-choice-row>
    <qv-toggle-row
      [checked]="counts"
      [disabled]="binder.type !== 'haves' && binder.type !== 'wants'"
      (toggled)="changed.emit({ inventoryEnabled: $event })"
    >
      Use for inventory
      <ion-icon
        aria-hidden="true"
        [name]="counts ? 'list-circle-outline' : 'close-circle-outline'"
      />
      <p>
        This binder {{ counts ? 'will' : 'will NOT' }} count toward your needed / wanted cards in
        decks.
      </p>
    </qv-toggle-row>
    <qv-icon-row [cardId]="binder.featuredCard?.id" (choose)="iconRequested.emit()"
      >Binder Icon</qv-icon-row
    >
    <qv-tags-row
      [tags]="binder.tags"
      [verify]="verifyTag"
      (tagsChanged)="changed.emit({ tags: $event })"
    />
  `,
  styles: 'ion-icon { vertical-align: -2px }',
})
export class BinderBasicsComponent {
  /**
   * Without `inventoryEnabled` a binder is shown as counting, because the template falls back to
   * true. The toggle can be used only for the types 'haves' and 'wants'.
   */
  readonly values = input.required<BinderBasics>();
  /** The name of the type's choice for screen readers. */
  readonly typeLabel = input('Binder type');
  readonly changed = output<BinderBasics>();
  readonly iconRequested = output();

  protected readonly types = BindersClient.BINDER_TYPE_VALUES;
  protected readonly typeExplanation =
    'Choose whether this binder represents cards you have, want, or are trading.';
  /**
   * A template reaches only members of its class, so the imported function needs a field here.
   */
  protected readonly verifyTag = verifyTag;

  constructor() {
    // The toggle's icon switches between these two by name, so both must be registered.
    addIcons({ closeCircleOutline, listCircleOutline });
  }
}
