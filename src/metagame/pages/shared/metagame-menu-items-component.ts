/*
 * Puts two links into the side menu, whose targets are route constants; the host makes no box of
 * its own, so the items lay out as if they stood directly in its parent.
 */
import { Component } from '@angular/core';
import { addIcons } from 'ionicons';
import { star, trophy } from 'ionicons/icons';
import { NavMenuItemComponent } from '#shell/menu';
import { RESULTS_LIST_ROUTE, TOP_CARDS_ROUTE } from '#metagame/components';

/** The entries that the metagame's main pages lend to the side menu. */
@Component({
  selector: 'app-metagame-menu-items',
  imports: [NavMenuItemComponent],
  template: `
    <qv-nav-menu-item title="Top-8 Results" icon="trophy" [detail]="results" />
    <qv-nav-menu-item title="Top Cards" icon="star" [detail]="topCards" />
  `,
  styles: ':host { display: contents }',
})
export class MetagameMenuItemsComponent {
  protected readonly results = RESULTS_LIST_ROUTE;
  protected readonly topCards = TOP_CARDS_ROUTE;

  constructor() {
    // The template refers to the icons by name alone, so they have to be registered under these
    // names.
    addIcons({ star, trophy });
  }
}
