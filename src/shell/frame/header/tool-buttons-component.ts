/*
 * Draws one icon button for each entry of a constant list. Each button points the "tools" outlet
 * at its entry's commands through NamedRouterLink, so this class holds no click handlers and no
 * state. A new tool needs an entry in the list and its icon registered in the constructor.
 */
import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { gridOutline, search, swapHorizontalOutline } from 'ionicons/icons';
import { NamedRouterLink } from '#navigation';
import { TourStepDirective } from '#ui';

/**
 * The label is both the accessible name and the track key, so it must stay unique. Two entries
 * share the commands tools/search and differ by query alone: the one with segment "trade" asks for
 * "merge", an entry without a query passes null as its handling.
 */
const TOOLS = [
  {
    label: 'Trade tool',
    icon: 'swap-horizontal-outline',
    tourStep: 'tools_trade',
    commands: ['tools', 'search'],
    query: { segment: 'trade' },
  },
  {
    label: 'Life counter',
    icon: 'grid-outline',
    tourStep: 'tools_life_counter',
    commands: ['tools', 'life'],
  },
  {
    label: 'Search',
    icon: 'search',
    tourStep: 'tools_quick_search',
    commands: ['tools', 'search'],
  },
];

/** The buttons in a page's header that open the global tools. */
@Component({
  selector: 'qv-tool-buttons',
  imports: [IonButton, IonIcon, NamedRouterLink, TourStepDirective],
  template: `
    @for (tool of tools; track tool.label) {
      <ion-button
        fill="clear"
        outlet="tools"
        [namedRouterLink]="tool.commands"
        [queryParams]="tool.query"
        [queryParamsHandling]="tool.query ? 'merge' : null"
        [tourStep]="tool.tourStep"
        [attr.aria-label]="tool.label"
      >
        <ion-icon slot="icon-only" aria-hidden="true" [name]="tool.icon" />
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }

    ion-button {
      --padding-start: 0;
      --padding-end: 0;

      min-width: var(--q-control-touch);
      min-height: var(--q-control-touch);
      margin: 0;
    }

    ion-icon {
      font-size: 22px;
    }
  `,
})
export class ToolButtonsComponent {
  protected readonly tools = TOOLS;

  constructor() {
    // ion-icon finds these by their kebab-case names, so swapHorizontalOutline serves
    // "swap-horizontal-outline".
    addIcons({ gridOutline, search, swapHorizontalOutline });
  }
}
