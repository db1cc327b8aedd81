import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, numberAttribute } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { Subject } from 'rxjs';
import { CardIndicatorsComponent, PriceComponent, SetImgComponent } from '#cards/components';
import { RoundedPipe, VirtualItemDirective, VirtualScrollComponent } from '#ui';
import type { Nil } from '#util';
import type { MoverRow } from './mover-rows';

/** The table of price movers. Content in the slot "empty-state" stands in for an empty one. */
@Component({
  selector: 'qv-price-motion-list',
  imports: [
    CardIndicatorsComponent,
    RoundedPipe,
    NgTemplateOutlet,
    PriceComponent,
    SetImgComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './price-motion-list-component.html',
  styleUrl: './price-motion-list-component.css',
})
export class PriceMotionListComponent {
  readonly movers = input<readonly MoverRow[] | Nil>();
  /** The currency of the rows' amounts. */
  readonly currency = input('USD');
  readonly header = input(true, { transform: booleanAttribute });
  readonly stickyHeader = input(false, { transform: booleanAttribute });
  /** Below 0 there is none. */
  readonly limit = input(-1, { transform: numberAttribute });
  /** The page's scrolling element. When it is given, only the rows in view are rendered. */
  readonly virtualScrollElement = input<HTMLElement | Nil>();

  /** Rows can be tapped only while somebody listens. */
  protected readonly clicks = new Subject<MoverRow>();
  readonly moverClicked = outputFromObservable(this.clicks);

  readonly getMovers = computed(() => {
    const movers = this.movers() ?? [];
    return this.limit() < 0 ? movers : movers.slice(0, this.limit());
  });

  protected readonly abs = Math.abs;
  protected readonly trackById = (_index: number, { id }: MoverRow) => id;

  onMoverClicked(row: MoverRow): void {
    this.clicks.next({ ...row });
  }
}
