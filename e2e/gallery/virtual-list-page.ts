/*
 * Shows a list of plain numbers in `qv-virtual-list` inside a scrolling `main`. The query string
 * fixes the layout when the page is created, while the buttons change the list as it runs. They
 * write to `count` or `hidden`; `items` is computed from `count` and feeds both the list and its
 * row template, so the two can't disagree.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { VirtualScrollModule } from '#ui';

/**
 * `numbers(3)` gives `[0, 1, 2]`, so an item equals its position, and a longer list begins with
 * the same values as a shorter one.
 */
const numbers = (length: number) => Array.from({ length }, (_, index) => index);

/** The query parameters `count`, `grid`, `measured` and `own` (scrolling by itself) set it up. */
@Component({
  imports: [VirtualScrollModule],
  template: `
    <nav>
      <button (click)="count.set(30)">Shorten</button>
      <button (click)="count.set(count() + 50); list.refresh()">Next page</button>
      <button (click)="hidden.set(!hidden())">Hide or show</button>
    </nav>
    <main #scroller tabindex="0" [hidden]="hidden()">
      @if (!own) {
        <h1>Above the list</h1>
      }
      <qv-virtual-list
        #list
        [items]="items()"
        [gridList]="grid"
        [itemHeight]="measured ? undefined : 60"
        [itemWidth]="measured ? undefined : 200"
        [scrollContainer]="own ? $any(scroller.lastElementChild) : scroller"
      >
        <div *qvVirtualItem="let item of items(); even as even" class="row" [class.even]="even">
          Item {{ item }}
        </div>
      </qv-virtual-list>
    </main>
  `,
  styles: `
    :host {
      flex: 1;
    }
    nav button {
      margin: 4px;
      padding: 8px;
    }
    main {
      height: 600px;
      overflow-y: auto;
    }
    h1 {
      height: 200px;
      margin: 0;
    }
    .row {
      height: 56px;
      margin-bottom: 4px;
      padding: 16px;
    }
    .grid .row {
      width: 192px;
      margin-right: 8px;
    }
    .even {
      background: var(--q-raised);
    }
  `,
})
export default class VirtualListPage {
  /**
   * A snapshot is read once, so a later change of the query doesn't reach an existing page.
   */
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  /**
   * Only the presence of the parameter counts: `?grid=false` switches the grid on too.
   */
  protected readonly grid = this.query.has('grid');
  protected readonly measured = this.query.has('measured');
  protected readonly own = this.query.has('own');
  protected readonly hidden = signal(false);
  protected readonly count = signal(Number(this.query.get('count') ?? 1000));
  protected readonly items = computed(() => numbers(this.count()));
}
