/*
 * Loads the catalogue's sets and offers them, newest first, in a dialog that can be searched. The
 * template follows the state of the resource: a value brings the dialog, an error brings a note
 * and a button to try again, and until either arrives the field stays empty. The chips depend on
 * the entry alone, which holds whole set objects, so they appear even while the list is loading or
 * after it failed. The dialog and the chips both change the filter through choose().
 */
import { Component, computed, inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonLabel } from '@ionic/angular/ion-label';
import { map } from 'rxjs';
import { SetImgComponent } from '#cards/components';
import { type CardSet, CardsService, type SetFilterValue } from '#cards/core';
import {
  SelectableComponent,
  SelectableItemEndTemplateDirective,
  SelectableItemTemplateDirective,
} from '#ui';
import { Dates, Sort, Strings } from '#util';
import { valuesOf, withSets } from '../filter-entries';
import { FilterChipComponent } from './filter-chip-component';
import { FilterRowComponent } from './filter-row-component';
import { FilterWidget, readable } from './filter-widget';

/**
 * Dates are compared as milliseconds. The optional call covers a set for which no date comes out;
 * its sort key is then undefined.
 */
function newestFirst(sets: CardSet[]): CardSet[] {
  return Sort.desc(sets, ({ released }) => Dates.ensureDate(released)?.getTime());
}

/** Any number of the catalogue's sets. */
@Component({
  selector: 'app-set-filter',
  imports: [
    FilterChipComponent,
    FilterRowComponent,
    IonButton,
    IonLabel,
    SelectableComponent,
    SelectableItemEndTemplateDirective,
    SelectableItemTemplateDirective,
    SetImgComponent,
  ],
  template: `
    <app-filter-row [widget]="this" [note]="sets.error() ? 'The request failed.' : null">
      <ng-container ngProjectAs="[slot=field]">
        @if (sets.hasValue()) {
          <qv-selectable
            placeholder="Select"
            itemValueField="code"
            itemTextField="name"
            groupValueField="type"
            isMultiple
            canClear
            canSearch
            hasVirtualScroll
            [isValueDisplayEnabled]="false"
            [enabled]="sets.value().length > 0"
            [items]="sets.value()"
            [value]="values()"
            [searchFilterFn]="setsFilterFn"
            (onChange)="choose($event.items)"
          >
            <!-- A virtual list has no group headings, so each row names its group. -->
            <ng-template selectableItemTemplate let-set="item">
              <ion-label>
                <div class="q-cut">{{ set.name }}</div>
                <p>{{ readable(set.type) }}</p>
              </ion-label>
            </ng-template>
            <ng-template selectableItemEndTemplate let-set="item">
              [{{ set.code }}]
              <qv-set-img aria-hidden="true" [code]="set.code" />
            </ng-template>
          </qv-selectable>
        } @else if (sets.error()) {
          <ion-button fill="clear" (click)="sets.reload()">Try again</ion-button>
        }
      </ng-container>

      <div slot="chips">
        @for (set of values(); track set.code) {
          <app-filter-chip [name]="set.name ?? set.code" (removed)="removeSet(set)">
            {{ set.code.toLowerCase() }}
            <qv-set-img rarity="common" size="16" [code]="set.code" />
          </app-filter-chip>
        }
      </div>
    </app-filter-row>
  `,
  styleUrl: './widget.css',
  styles: 'ion-label.ios.ios, ion-label.md.md { margin-block: 0 }',
})
export class SetFilterComponent extends FilterWidget {
  /**
   * Has to be a field initializer or constructor code, because inject() works only while the
   * component is being created. Sorting sits in the pipe, so a reload delivers a sorted list as
   * well.
   */
  private readonly sets$ = inject(CardsService).loadCardSets().pipe(map(newestFirst));

  protected readonly readable = readable;
  /**
   * The stream depends on no parameters, so it runs once at the start and again only when the
   * button calls reload(). Each run subscribes to the same observable.
   */
  protected readonly sets = rxResource({ stream: () => this.sets$ });
  /**
   * The type argument says that the values of this filter are objects with a code and a name, not
   * strings as in the list filter.
   */
  protected readonly values = computed(() => valuesOf<SetFilterValue>(this.entry()));

  /**
   * Either the code or the name may match, so 'zen' finds Zendikar by its code as well. The term
   * is used as typed, without the readable form that the list filter needs for its underscored
   * values.
   */
  protected readonly setsFilterFn = (term: string, sets: CardSet[]) => {
    const pattern = Strings.generateFuzzyRegex(term);
    return sets.filter(({ code, name }) => pattern.test(code) || pattern.test(name));
  };

  /** Its own title keeps the slash that readable text would drop. */
  override readonly label = computed(() => this.options().title ?? '');

  /**
   * The one place where this component builds an entry: the dialog passes its selection, and
   * removeSet() passes what is left of the present one.
   */
  protected choose(sets: readonly SetFilterValue[]): void {
    this.write(withSets(this.group(), sets, this.entry()));
  }

  protected removeSet(set: SetFilterValue): void {
    this.choose(this.values().filter(({ name }) => name !== set.name));
  }
}
