/*
 * Leads from the tools menu to the deck's other pages and runs its utilities. Side pages open
 * through NamedOutletService, while the simulator and the embedded view replace the main page
 * through openPage. Import, print and download go to DeckActionsService; of these, only the
 * download waits for the populated deck from the shared DeckToolsState.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { addIcons } from 'ionicons';
import {
  cloudDownloadOutline,
  cloudUpload,
  imageOutline,
  laptopOutline,
  listOutline,
  newspaper,
  pieChart,
  print,
  pulseOutline,
  sparklesOutline,
  trendingUp,
} from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { ACCESS_ACTIONS, AccessService, AuthService } from '#core';
import { DeckActionsService, ignoreFailedImport } from '#decks/actions';
import { type Deck, getDeckNameURL, getDeckURL } from '#decks/core';
import { DeckCommandBracketPickerComponent } from '#decks/sharing';
import { NamedOutletService } from '#navigation';
import { DebouncedClickDirective } from '#ui';
import { hasBracket } from '../form/deck-form';
import { DeckToolsState } from './deck-tools-state';
import { ToolRowComponent } from './tool-row-component';

/** The tools menu: the deck's other side pages, and its utilities. */
@Component({
  selector: 'app-general-segment',
  imports: [DebouncedClickDirective, DeckCommandBracketPickerComponent, ToolRowComponent],
  templateUrl: './general-segment-component.html',
  styleUrl: '../side-page.css',
  styles: `
    .bracket {
      display: flex;
      align-items: center;
      padding-inline-end: var(--q-3);
    }
    .bracket app-tool-row {
      flex: 1;
      min-width: 0;
    }
  `,
})
export class GeneralSegmentComponent {
  readonly deck = input.required<Deck>();

  private readonly access = inject(AccessService);
  private readonly actions = inject(DeckActionsService);
  private readonly auth = inject(AuthService);
  private readonly outlets = inject(NamedOutletService);
  private readonly router = inject(Router);
  protected readonly state = inject(DeckToolsState);

  /**
   * Inside the arrow function the bare name means the imported function, not this member, so the
   * signal does not call itself.
   */
  protected readonly hasBracket = computed(() => hasBracket(this.deck()));
  protected readonly canViewEmbed = computed(() =>
    this.access.can(ACCESS_ACTIONS.decks.VIEW_EMBED),
  );

  constructor() {
    addIcons({ cloudDownloadOutline, cloudUpload, imageOutline, laptopOutline, listOutline });
    addIcons({ newspaper, pieChart, print, pulseOutline, sparklesOutline, trendingUp });
  }

  /**
   * Extra segments follow the deck's id: a path 'x' with segment 'y' leads to decks, x, id, y.
   */
  protected openSidePage(path: string, ...segment: string[]): void {
    void this.outlets.navigate(['decks', path, this.deck().id, ...segment]);
  }

  protected simulate(): void {
    this.openPage(['simulate', 'deck', this.deck().id], { backURL: getDeckURL(this.deck()) });
  }

  protected viewEmbed(): void {
    const deck = this.deck();
    // The word 'deck' fills in for an empty name, so that the id stays the third part of the path.
    this.openPage(['decks', getDeckNameURL(deck) || 'deck', deck.id, 'visual'], { embedded: true });
  }

  protected importCards(): void {
    // Nobody awaits the import, so a rejection has to be handled here or it would surface as an
    // unhandled one.
    void this.actions.importDecklist(this.deck(), { mode: 'prompt' }).catch(ignoreFailedImport);
  }

  protected printDecksheet(): void {
    void this.actions.showPrintDecksheet(this.deck(), { user: this.auth.getUser() });
  }

  protected async showDownloadMenu(): Promise<void> {
    // The deck input may lack its cards' data, so the menu waits for the first populated deck.
    // Without one, nothing opens.
    const deck = await firstValueFrom(this.state.routed.populated$());
    if (deck) await this.actions.showDownloadMenu(deck, { user: this.auth.getUser() });
  }

  /**
   * Sets both outlets in one navigation: the primary one gets the new page, and null empties the
   * detail outlet, which would otherwise keep its side page open beside it.
   */
  private openPage(primary: string[], queryParams: Record<string, unknown>): void {
    void this.router.navigate(['/', { outlets: { primary, detail: null } }], { queryParams });
  }
}
