/*
 * Renders one entry of a deck or binder picker: thumbnail, optional label, name, tags, summary
 * lines and a check mark. The row holds no selection of its own. It asks the picker for options,
 * rules and `isSelected`, so the highlight, the check mark and `aria-selected` follow the same
 * signal. Clicks are not handled here.
 */
import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline, listCircleOutline } from 'ionicons/icons';
import { DeckSummaryComponent } from '#cards/components';
import { ListThumbnailComponent, TagComponent } from '#decks/components';
import { TitleCasePipe } from '#ui';
import type { ListPicker } from './list-picker';
import type { PickableList } from './list-picker-options';

/**
 * The fixed height of 5.0625rem is 81px at a root font size of 16px, the number that
 * `pickerRowHeight` passes on. `ListPicker` computes scroll offsets from that, so change both
 * together or the selected row will be expected in the wrong place.
 */
@Component({
  selector: 'qv-list-picker-row',
  imports: [DeckSummaryComponent, IonIcon, ListThumbnailComponent, TagComponent, TitleCasePipe],
  template: `
    @let rules = picker().rules;
    @let iconId = list().featuredCard?.id;
    <qv-list-thumbnail [cardId]="iconId" [card]="picker().featuredCards().get(iconId)" />
    <div class="text">
      @if (picker().options.showLabels?.(list()); as label) {
        <div class="label q-cut">{{ label }}</div>
      }
      <div class="name q-name q-cut" dir="auto">
        @if (list().inventoryEnabled) {
          <ion-icon name="list-circle-outline" role="img" aria-label="In inventory" />
        }
        {{ rules.nameOf(list()) }}
      </div>
      <div class="tags">
        @for (tag of rules.tagsOf?.(list()); track $index) {
          <qv-tag [color]="tag.color" [backgroundColor]="tag.bgcolor">
            {{ tag.name | titlecase }}
          </qv-tag>
        }
      </div>
    </div>
    <div>
      @for (line of rules.summaryOf(list()); track $index) {
        <qv-deck-summary transform="capitalize" [format]="line" />
      }
    </div>
    @if (picker().isSelected(list())) {
      <ion-icon class="check" name="checkmark-circle-outline" aria-hidden="true" />
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--q-3);
      height: 5.0625rem;
      padding-inline: var(--q-3);
      cursor: pointer;
    }
    @media (hover: hover) {
      :host(:hover) {
        background: var(--q-raised);
      }
    }
    :host([aria-selected='true']) {
      background: var(--q-lifted);
    }
    .text {
      flex: 1;
      min-width: 0;
    }
    .label {
      color: var(--q-text-2);
      font-size: var(--q-type-small);
    }
    .name {
      font-size: var(--q-name-m);
    }
    .name ion-icon {
      font-size: 16px;
    }
    .tags {
      display: flex;
      gap: var(--q-1);
      overflow: hidden;
    }
    .check {
      flex: none;
      color: var(--q-lamp-text);
      font-size: 24px;
    }
  `,
  host: { role: 'option', '[attr.aria-selected]': 'picker().isSelected(list())' },
})
export class ListPickerRowComponent<List extends PickableList> {
  /**
   * The whole picker is passed rather than single values, because the template needs its options,
   * rules, loaded featured cards and selection.
   */
  readonly picker = input.required<ListPicker<List>>();
  readonly list = input.required<List>();

  constructor() {
    // Ionicons looks icons up by name, and the template uses the kebab-case forms of these keys.
    // An icon left out here would stay blank.
    addIcons({ checkmarkCircleOutline, listCircleOutline });
  }
}
