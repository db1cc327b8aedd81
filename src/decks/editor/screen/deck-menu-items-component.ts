/*
 * Turns the state of the page's deck into side menu entries and passes their clicks on to the
 * deck's commands and services. Syncing, editing, saving and cancelling need the right to edit,
 * while simulating is offered for any deck.
 */
import { Component, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { close, cloudUpload, create, pulse, sync } from 'ionicons/icons';
import { DeckActionsService } from '#decks/actions';
import { DecksService } from '#decks/core';
import { NavMenuItemComponent } from '#shell/menu';
import { TitleCasePipe } from '#ui';
import { DeckCommands } from '../page/deck-commands';
import { DeckView } from '../page/deck-view';

/** The entries that a deck page lends to the side menu. */
@Component({
  selector: 'qv-deck-menu-items',
  imports: [NavMenuItemComponent, TitleCasePipe],
  template: `
    @if (view.canEdit()) {
      @if (view.syncState(); as state) {
        <qv-nav-menu-item icon="sync" [title]="state | titlecase" [action]="syncDecks" />
      }
      @let editing = view.editing();
      <!-- One entry, so that it keeps the focus. -->
      <qv-nav-menu-item
        [title]="editing ? 'Save' : 'Edit'"
        [icon]="editing ? 'cloud-upload' : 'create'"
        [color]="editing ? 'warning' : undefined"
        [action]="editing ? save : unlock"
      />
      @if (editing) {
        <qv-nav-menu-item title="Cancel" icon="close" [action]="cancel" />
      }
    }
    <qv-nav-menu-item title="Simulate deck" icon="pulse" color="secondary" [action]="simulate" />
  `,
  styles: ':host { display: contents }',
})
export class DeckMenuItemsComponent {
  private readonly actions = inject(DeckActionsService);
  private readonly commands = inject(DeckCommands);
  private readonly decks = inject(DecksService);

  protected readonly view = inject(DeckView);

  /**
   * The actions are arrow functions in fields because the template hands them over as values. A
   * plain method would lose its `this` when the menu item calls it, while these keep it and stay
   * the same function between renderings.
   */
  protected readonly syncDecks = () => this.decks.syncDecks();
  protected readonly save = () => this.commands.save();
  protected readonly cancel = () => this.commands.cancel();
  protected readonly unlock = () => this.commands.unlock();
  /**
   * The view has no id while its deck is not there yet, and the service then gets an empty string.
   */
  protected readonly simulate = () => this.actions.simulateDeckId(this.view.id() ?? '');

  constructor() {
    // Names in camel case are registered in kebab case as well, which is how `cloudUpload` serves
    // the template's "cloud-upload".
    addIcons({ close, cloudUpload, create, pulse, sync });
  }
}
