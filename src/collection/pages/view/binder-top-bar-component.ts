/*
 * Puts the binder's title into the compact bar and adds the list buttons on narrow screens. It
 * holds no state but the screen width: what the buttons show is read from the view, and their
 * events call the view or its edit mode.
 */
import { Component, input } from '@angular/core';
import { ListBarButtonsComponent } from '#decks/components';
import { mediaSignal } from '#ui';
import { BinderTitleComponent } from './binder-title-component';
import type { BinderView } from './binder-view';

/** The binder's name in the compact bar, and on a phone the buttons for which the header has no room. */
@Component({
  selector: 'app-binder-top-bar',
  imports: [BinderTitleComponent, ListBarButtonsComponent],
  template: `
    <app-binder-title [view]="view()" />
    @if (isPhone()) {
      <qv-list-bar-buttons
        shareTourStep="binder_view_share"
        [unsaved]="view().canEdit() && view().mode.dirty()"
        (shareClicked)="view().showShareMenu()"
        (changesClicked)="view().mode.openEditPane('changes')"
        (saveClicked)="view().mode.save()"
        (actionsClicked)="view().showBinderActions()"
      />
    }
  `,
  styles: `
    /* All that the back button leaves of the toolbar. */
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      width: calc(100vw - var(--menu-width, 0px) - 56px);
    }
    /* Beside large text there is no room for the name, which then gets a line of its own. */
    app-binder-title {
      flex: 1 1 4.5em;
      font-size: var(--q-name-m);
    }
  `,
})
export class BinderTopBarComponent {
  /**
   * Unsaved changes are flagged only to someone who may edit, even if the edit mode is dirty.
   */
  readonly view = input.required<BinderView>();

  /**
   * Follows the window, so the buttons come and go when it is resized or turned.
   */
  protected readonly isPhone = mediaSignal('<sm');
}
