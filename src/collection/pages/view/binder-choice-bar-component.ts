/*
 * Draws the bar at the foot of the binder view and turns its taps into calls on the `BinderView`
 * or into navigation. As soon as the template holds a tooltip directive, an effect asks the hints
 * service to show the hint for adding cards on it, and dismissing that hint uses the same key.
 * Adding cards is left to the view, which unlocks the binder and searches.
 */
import { Component, effect, inject, input, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  addOutline,
  buildOutline,
  cartOutline,
  chevronDown,
  cloudDownloadOutline,
  refresh,
} from 'ionicons/icons';
import { DisplayModeComponent } from '#cards/components';
import { CollectionService } from '#collection/core';
import { NamedOutletService, NamedRouterLink } from '#navigation';
import { HintsService, TooltipDirective } from '#ui';
import { BINDER_ROUTES } from '../binder-routes';
import type { BinderView } from './binder-view';

const ADD_HINT = 'add_cards_button_0';
const HINT_DELAY_MS = 1500;

/** The bar at the foot of the binder view: the selection, the tools, the display mode and adding cards. */
@Component({
  selector: 'app-binder-choice-bar',
  imports: [DisplayModeComponent, IonButton, IonIcon, NamedRouterLink, TooltipDirective],
  templateUrl: './binder-choice-bar-component.html',
  styles: `
    .segment {
      padding-inline: var(--q-3);
      color: var(--q-text);
      font-weight: var(--q-weight-strong);
    }
    ion-button {
      --padding-start: var(--q-3);
      --padding-end: var(--q-3);
      min-height: var(--q-control);
      margin: 0;
      font-size: var(--q-type-control);
    }
    ion-button:not(.ion-color) {
      --color: var(--q-text-2);
    }
  `,
  host: { class: 'q-choice-bar' },
})
export class BinderChoiceBarComponent {
  readonly view = input.required<BinderView>();
  readonly binderId = input.required<string>();
  readonly narrow = input(false);

  private readonly hints = inject(HintsService);
  private readonly outlets = inject(NamedOutletService);
  private readonly addHint = viewChild(TooltipDirective);

  protected readonly collection = inject(CollectionService);
  protected readonly routes = BINDER_ROUTES;

  constructor() {
    addIcons({ addOutline, buildOutline, cartOutline, chevronDown, cloudDownloadOutline, refresh });
    // `viewChild` yields undefined until the template has rendered its directive, so reading it
    // directly in the constructor would find nothing. The effect runs again once the directive
    // appears.
    effect(() => {
      const hint = this.addHint();
      if (hint) void this.hints.showTooltip(ADD_HINT, hint, HINT_DELAY_MS);
    });
  }

  protected handleAddCardsTapped(): void {
    const { search } = this.view();
    // If the search bar already has the focus, the search is reset and its filters are switched
    // off before the view searches again. Otherwise this method leaves the term and the filters
    // alone.
    if (search.searchbar()?.isFocused()) {
      search.resetSearch(true);
      search.enableFilters(false);
    }
    this.view().unlockAndSearch();
  }

  protected viewSelection(): void {
    void this.outlets.navigate(BINDER_ROUTES.tools(this.binderId()), {
      queryParams: { segment: 'selection' },
    });
  }

  protected dismissHint(): void {
    void this.hints.dismiss(ADD_HINT);
  }
}
