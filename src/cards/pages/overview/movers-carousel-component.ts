import { Component, input } from '@angular/core';
import { NamedRouterLinkWithHref } from '#navigation';
import { detailsRoute, CardImgComponent, PriceComponent } from '#cards/components';
import { LoadingSpinnerComponent, ScrollablePanelComponent } from '#ui';
import { type Mover, MOVERS_ROUTE } from './movers';

/** The week's price movers as a band of artwork. It holds its place while they are on their way. */
@Component({
  selector: 'app-movers-carousel',
  imports: [
    CardImgComponent,
    LoadingSpinnerComponent,
    NamedRouterLinkWithHref,
    PriceComponent,
    ScrollablePanelComponent,
  ],
  templateUrl: './movers-carousel-component.html',
  styleUrl: './movers-carousel-component.css',
})
export class MoversCarouselComponent {
  readonly movers = input<readonly Mover[]>();

  protected readonly moversRoute = MOVERS_ROUTE;
  protected readonly routeOf = detailsRoute;
  protected readonly abs = Math.abs;
}
