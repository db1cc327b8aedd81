/*
 * Fills one form and turns it into a stored deck, which may start empty, from an imported list or
 * from the deck that the route's id names. A loaded source is written into the form and also kept
 * whole, because the form holds just part of what a copy takes over. An import stays apart from
 * the form and is fitted to the format chosen there. `continue` merges form, source and fitted
 * list, stores the result, freezes the form on screen, and then drops the kept values and
 * navigates.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { codeDownload } from 'ionicons/icons';
import { distinctUntilChanged, filter, finalize, map, switchMap, take } from 'rxjs';
import type { CardLike } from '#cards/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { DeckActionsService, fitToFormat, ignoreFailedImport } from '#decks/actions';
import {
  countZone,
  createEmptyDeck,
  type Deck,
  DecksService,
  FORMAT_DEFAULT,
  getCombinedZones,
  getDeckNameURL,
  getZoneName,
  type NewDeck,
  PLAYED_ZONES,
  zoneOf,
} from '#decks/core';
import { signalOf } from '#platform';
import { CardPickerService } from '#search/picker';
import { TemplateDetailComponent } from '#shell/frame';
import {
  DebouncedClickDirective,
  FormKeeper,
  NotificationBlockComponent,
  SegmentBarComponent,
  SegmentManagerService,
  TextRowComponent,
  ToggleRowComponent,
} from '#ui';
import { chooseDeckIcon, type DeckForm } from '../form/deck-form';
import { DeckFormRowsComponent } from '../form/deck-form-rows-component';
import { cloneFormOf, isValidForm, toNewDeck } from './new-deck';

/** Creates a deck: an empty one, one from an imported list, or a copy of the route's deck. */
@Component({
  selector: 'app-decklist-add',
  imports: [
    DebouncedClickDirective,
    DeckFormRowsComponent,
    IonButton,
    IonIcon,
    NotificationBlockComponent,
    SegmentBarComponent,
    TemplateDetailComponent,
    TextRowComponent,
    ToggleRowComponent,
  ],
  templateUrl: './decklist-add-page.html',
  styleUrl: '../side-page.css',
  styles: `
    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
    h4 {
      margin: var(--q-3) 0 var(--q-1);
      color: var(--q-text-2);
      font-size: var(--q-type-small);
    }
  `,
})
export class DecklistAddPage {
  private readonly access = inject(AccessService);
  private readonly actions = inject(DeckActionsService);
  private readonly cardPicker = inject(CardPickerService);
  private readonly decks = inject(DecksService);
  private readonly router = inject(Router);
  protected readonly segments = inject(SegmentManagerService);

  private readonly route = inject(ActivatedRoute);
  /** A copy has a form of its own, or the next new deck would begin with the copy's name. */
  private readonly keeper = new FormKeeper<DeckForm>(
    this.route.snapshot.paramMap.has('id') ? 'cloneDecklist' : 'addDecklist',
    {
      name: '',
      description: '',
      format: this.decks.query.getValue().ui.defaultFormat || FORMAT_DEFAULT.value,
      private: false,
      inventoryEnabled: false,
    },
  );
  /** The form as it was submitted, which stays on screen while the page closes. */
  private readonly submitted = signal<DeckForm | undefined>(undefined);

  protected readonly form = computed(() => this.submitted() ?? this.keeper.values());
  protected readonly segment = signalOf(this.segments.current$);
  private readonly sourceDeck = signal<Deck | undefined>(undefined);
  private readonly isLoading = signal(false);
  /**
   * Already true while the source loads, so the page counts as a copy before the deck has arrived.
   */
  protected readonly isClone = computed(() => this.isLoading() || !!this.sourceDeck());
  /** The imported list as it was written, since the format may be chosen after the import. */
  private readonly importedList = signal<NewDeck | undefined>(undefined);
  /**
   * Derived anew from the untouched list whenever the list or the format changes, so a format
   * picked by mistake and then changed back costs no cards.
   */
  protected readonly importedDeck = computed(() => {
    const list = this.importedList();
    return list && fitToFormat(list, this.form().format);
  });
  /**
   * Compares the list as written with the fitted one: 15 sideboard cards before and 0 after give
   * true. Without an import both sides count the same missing zone, which gives false.
   */
  protected readonly losesSideboard = computed(
    () => countZone(this.importedList()?.sb) > countZone(this.importedDeck()?.sb),
  );
  /** Not while the deck to copy is loading, or an empty one would be made in its place. */
  protected readonly canContinue = computed(
    () => !this.submitted() && !this.isLoading() && isValidForm(this.form()),
  );
  protected readonly canManagePrivacy = computed(() =>
    this.access.can(ACCESS_ACTIONS.decks.MANAGE_PRIVACY),
  );
  protected readonly importedZones = computed(() =>
    PLAYED_ZONES.map((zone) => {
      const entries: CardLike[] = zoneOf(this.importedDeck(), zone);
      return { name: getZoneName(zone), count: countZone(entries), entries };
    }).filter(({ entries }) => entries.length),
  );

  constructor() {
    addIcons({ codeDownload });
    this.segments.allow(['details', 'advanced']);
    // An id that is emitted again is passed over, since a second load would overwrite what was
    // typed. Where no deck comes back, `filter(Boolean)` leaves the form alone.
    this.route.paramMap
      .pipe(
        map((params) => params.get('id')),
        distinctUntilChanged(),
        switchMap((id) => {
          this.isLoading.set(!!id);
          // The first value reaches the subscriber before `finalize` clears the flag, so `isClone`
          // doesn't turn false in between. Taking one value keeps later changes of the source from
          // resetting the form.
          return this.decks.loadDeck(id).pipe(
            take(1),
            finalize(() => this.isLoading.set(false)),
          );
        }),
        filter(Boolean),
        takeUntilDestroyed(),
      )
      .subscribe((source) => {
        this.sourceDeck.set(source);
        this.edit(cloneFormOf(source, this.decks.query.getAll()));
      });
  }

  /**
   * Takes just the fields that changed. After submission it does nothing, since the kept values
   * are dropped by then. The format is remembered on each edit, as the next new deck starts with
   * it.
   */
  protected edit(fields: DeckForm): void {
    if (this.submitted()) return;
    this.keeper.update(fields);
    this.decks.updateDefaultFormat(this.form().format ?? null);
  }

  protected async chooseDeckIcon(): Promise<void> {
    const source = this.sourceDeck();
    const featuredCard = await chooseDeckIcon(this.cardPicker, source && getCombinedZones(source));
    if (featuredCard) this.edit({ featuredCard });
  }

  protected clearImport(): void {
    this.importedList.set(undefined);
  }

  protected async import(): Promise<void> {
    // The import works on an empty deck of its own, so nothing is stored until `continue`. If it
    // yields nothing, an earlier import stays in place.
    const imported = await this.actions.importDecklist(createEmptyDeck()).catch(ignoreFailedImport);
    if (!imported) return;
    this.importedList.set(imported);
    this.segments.set('advanced');
  }

  protected continue(): void {
    if (!this.canContinue()) return;
    const deck = this.decks.createDeck(
      toNewDeck(this.form(), this.sourceDeck(), this.importedDeck()),
    );
    // Must come before the drop: until `submitted` is set, `form` reads from the keeper. Setting
    // it also turns `canContinue` false, so a second tap can't create a second deck.
    this.submitted.set(this.form());
    this.keeper.drop();
    // A name that leaves nothing for the URL is replaced by "deck", which keeps the id in the
    // second place, where the route expects it.
    const primary = ['decks', getDeckNameURL(deck) || 'deck', deck.id];
    void this.router.navigate(['/', { outlets: { primary, detail: null } }], {
      queryParams: { edit: true },
      // Going back must not open this form again.
      replaceUrl: true,
    });
  }
}

export const DecklistAddPageModule: Routes = ['', ':id'].map((path) => ({
  path,
  component: DecklistAddPage,
}));
