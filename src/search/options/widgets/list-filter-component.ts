/*
 * Offers the allowed values in a multiple-choice dialog and shows the chosen ones as chips that
 * can be removed. Choices and chips are computed from the inputs, so there is no selection to keep
 * in step: choose() and removeFilterValue() derive a new entry from the present one and pass it to
 * write(), and the display changes when the entry input does. One template serves two looks, with
 * 'mana' drawn as symbols in color order and other kinds as readable words.
 */
import { Component, computed, input } from '@angular/core';
import { IonLabel } from '@ionic/angular/ion-label';
import { CardSymbolComponent } from '#cards/components';
import { BASIC_COLOR_DEFINITIONS, sortColors } from '#cards/core';
import { SelectableComponent, SelectableItemTemplateDirective } from '#ui';
import { Strings } from '#util';
import { valuesOf, withoutValue, withValues } from '../filter-entries';
import { FilterChipComponent } from './filter-chip-component';
import { FilterRowComponent } from './filter-row-component';
import { FilterWidget, readable, SEARCHABLE_ABOVE } from './filter-widget';

/**
 * The limit itself still counts as short: 20 choices are drawn in full, and 21 get virtual
 * scrolling.
 */
const VIRTUAL_ABOVE = 20;

/** Any number of the allowed values, as words or as mana symbols. */
@Component({
  selector: 'app-list-filter',
  imports: [
    CardSymbolComponent,
    FilterChipComponent,
    FilterRowComponent,
    IonLabel,
    SelectableComponent,
    SelectableItemTemplateDirective,
  ],
  template: `
    <app-filter-row [widget]="this">
      <qv-selectable
        slot="field"
        placeholder="Select"
        isMultiple
        canClear
        [isValueDisplayEnabled]="false"
        [items]="choices()"
        [value]="values()"
        [grid]="options().grid"
        [canSearch]="isSearchable()"
        [searchFilterFn]="search"
        [hasVirtualScroll]="isLong()"
        [isSelectAllButtonEnabled]="!isMana() && !options().disableSelectAll"
        (onChange)="choose($event.items)"
      >
        <ng-template selectableItemTemplate let-item="item" let-chosen="isItemSelected">
          @if (isMana()) {
            <qv-card-symbol class="choice" size="26" [class.chosen]="chosen" [colors]="item" />
            @if (!options().grid) {
              <ion-label aria-hidden="true">{{ colorName(item) }}</ion-label>
            }
          } @else {
            <ion-label class="q-cut">{{ readable(item) }}</ion-label>
          }
        </ng-template>
      </qv-selectable>

      <div slot="chips">
        @for (value of values(); track value) {
          <app-filter-chip
            [name]="isMana() ? value : readable(value)"
            (removed)="removeFilterValue(value)"
          >
            @if (isMana()) {
              <qv-card-symbol size="18" [colors]="value" />
            } @else {
              {{ readable(value) }}
            }
          </app-filter-chip>
        }
      </div>
    </app-filter-row>
  `,
  styleUrl: './widget.css',
  styles: `
    qv-card-symbol {
      display: flex;
    }
    .choice {
      flex: none;
      margin-inline: 6px var(--q-3);
      transition: filter var(--q-fast);
    }
    .chosen {
      filter: drop-shadow(0 0 4px var(--q-lamp));
    }
  `,
})
export class ListFilterComponent extends FilterWidget {
  /**
   * May be undefined, in which case the dialog has no choices.
   */
  readonly allowed = input<readonly (string | number)[]>();

  /**
   * A template sees only members of its class, so the imported function is exposed as a field.
   */
  protected readonly readable = readable;
  protected readonly isMana = computed(() => this.options().kind === 'mana');
  protected readonly values = computed(() => valuesOf(this.entry()));
  /**
   * Numbers become strings here, so a value of 3 is offered as '3', and choose() and the search
   * can work on text alone. Words keep the order in which they were given.
   */
  protected readonly choices = computed(() => {
    const texts = this.allowed()?.map(String) ?? [];
    return this.isMana() ? sortColors(texts) : texts;
  });
  /**
   * With 10 choices there is no search field; with 11 there is.
   */
  protected readonly isSearchable = computed(() => this.choices().length > SEARCHABLE_ABOVE);
  protected readonly isLong = computed(() => this.choices().length > VIRTUAL_ABOVE);

  /** Finds a choice by what it reads as: "Art Series" is stored as "art_series". */
  protected readonly search = (term: string, choices: string[]) => {
    const pattern = Strings.generateFuzzyRegex(readable(term));
    return choices.filter((choice) => pattern.test(readable(choice)));
  };

  /**
   * Mana symbols stay visible as chips however many are chosen. Words follow the general rule:
   * with a `maxShown` of 20, 19 values are chips and the 20th turns them into a count.
   */
  override isCollapsed(): boolean {
    return !this.isMana() && super.isCollapsed();
  }

  /**
   * Yields undefined for a code that is not among the basic colors, which leaves the label beside
   * the symbol empty.
   */
  protected colorName(code: string): string | undefined {
    return BASIC_COLOR_DEFINITIONS.find((color) => color.code === code)?.title;
  }

  protected choose(values: string[]): void {
    this.write(withValues(this.group(), values, this.entry()));
  }

  protected removeFilterValue(value: string): void {
    this.write(withoutValue(this.group(), value, this.entry()));
  }
}
