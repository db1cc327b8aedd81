/*
 * Loads the major events once, when the component is created, and keeps the first few for the
 * table. The service's answer runs through a resource, whose state the template can read, and the
 * route helpers and the rating rule are put on the class because a template sees only its members.
 */
import { Component, inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { resultRoute, RESULTS_LIST_ROUTE } from '#metagame/components';
import { MetagameService } from '#metagame/core';
import { NamedRouterLink, NamedRouterLinkWithHref } from '#navigation';
import { DayPipe, loaded, StarRatingComponent, TitleCasePipe } from '#ui';
import { PlaceholderComponent } from './placeholder-component';
import { eventRating } from './section-rules';

/**
 * The cut takes the events in the order in which the service gives them; nothing is sorted here.
 */
const SHOWN_EVENTS = 5;

/** The table of the latest large and premier events. */
@Component({
  selector: 'app-major-events',
  imports: [
    DayPipe,
    IonButton,
    NamedRouterLink,
    NamedRouterLinkWithHref,
    PlaceholderComponent,
    StarRatingComponent,
    TitleCasePipe,
  ],
  templateUrl: './events-component.html',
  styleUrls: ['./section.css', './events-component.css'],
})
export class EventsComponent {
  private readonly metagame = inject(MetagameService);

  protected readonly listRoute = RESULTS_LIST_ROUTE;
  protected readonly resultRoute = resultRoute;
  protected readonly eventRating = eventRating;
  protected readonly events = loaded(
    rxResource({
      // Without `params` no signal starts this again; it takes a reload of the resource.
      stream: () =>
        this.metagame.loadMajorEvents().pipe(map((events) => events.slice(0, SHOWN_EVENTS))),
    }),
  );
}
