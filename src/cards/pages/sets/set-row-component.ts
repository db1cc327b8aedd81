/*
 * Draws one set of the overview from its inputs alone and keeps no state of its own. Without
 * `progress` the bar, the percentage and the owned count all drop out, and just the number of
 * cards in the set stays. A press on the link and a click on the actions button both end in
 * `menuRequested`, which hands on the event, so the parent decides what follows.
 */
import { Component, computed, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { returnDownForwardSharp } from 'ionicons/icons';
import { SetImgComponent } from '#cards/components';
import type { ProgressBySet, SetOverviewItem } from './set-list';
import { RowActionsButtonComponent } from './row-actions-button-component';

/** One set of the overview: a link to its cards, over a bar that shows how much of it is owned. */
@Component({
  selector: 'app-set-row',
  imports: [IonIcon, RouterLink, RowActionsButtonComponent, SetImgComponent],
  template: `
    @let item = set();
    @if (progress(); as owned) {
      <div class="progress" [style.width.%]="owned.percent"></div>
    }
    <a [routerLink]="link()" (press)="menuRequested.emit($event)">
      @if (indented()) {
        <ion-icon class="indent" name="return-down-forward-sharp" aria-hidden="true" />
      }
      <qv-set-img aria-hidden="true" size="18" rarity="u" [code]="item.code" />
      <span class="name q-cut">{{ item.name }}</span>
      <span class="badge">{{ item.code.toUpperCase() }}</span>
      @if (item.future) {
        <span class="badge new">New</span>
      }
      <span class="gap"></span>
      @if (showPercent() && progress(); as owned) {
        <span class="percent" [class.owned]="owned.count">{{ owned.percent }}%</span>
      }
      <span class="cards">
        @if (progress(); as owned) {
          <span [class.owned]="owned.count">{{ owned.count }}</span> /
        }
        {{ item.card_count }}
      </span>
      @if (showDate()) {
        <span class="date" [class.future]="item.future">{{ item.released?.slice(0, 10) }}</span>
      }
    </a>
    <app-row-actions-button [name]="item.name" (clicked)="menuRequested.emit($event)" />
  `,
  styleUrl: './set-row-component.css',
})
export class SetRowComponent {
  readonly set = input.required<SetOverviewItem>();
  /**
   * A set of which nothing is owned can still have progress: a count of 0 shows as "0 / 250",
   * without the highlight of the "owned" class.
   */
  readonly progress = input<ProgressBySet[string]>();
  readonly indented = input(false);
  /**
   * Takes effect only together with `progress`, which supplies the number.
   */
  readonly showPercent = input(false);
  readonly showDate = input(true);
  readonly menuRequested = output<Event>();

  /**
   * A future set leads to its spoiler page: code "abc" gives /cards/sets/abc/spoiler, and
   * /cards/sets/abc once `future` is off.
   */
  protected readonly link = computed(() => {
    const { code, future } = this.set();
    return ['/cards', 'sets', code, ...(future ? ['spoiler'] : [])];
  });

  constructor() {
    // The template asks for the icon by name, so it has to be registered first.
    addIcons({ returnDownForwardSharp });
  }
}
