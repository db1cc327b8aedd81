/*
 * Shows the editable fields of the open card if the binder holds it, and a notice if not. Changes
 * go to the shared entries, and notes still being typed are written when the entry changes.
 */
import { Component, computed, effect, input } from '@angular/core';
import { EntryFieldsComponent } from '#collection/components';
import { NotificationBlockComponent } from '#ui';
import type { BinderView } from './binder-view';

/** The fields of the entry that the card page shows. */
@Component({
  selector: 'app-entry-details',
  imports: [EntryFieldsComponent, NotificationBlockComponent],
  template: `
    <!-- Each entry gets fields of its own, so that no typed text is carried over to the next. -->
    @for (entry of held(); track entry.refId) {
      <qv-entry-fields
        [card]="entry"
        [details]="entry.details ?? {}"
        (changed)="view().entries.changeDetails(entry, $event)"
      />
    } @empty {
      <qv-notification-block>
        <h3>No details available</h3>
        <p>Cards must be added to your binder before details can be entered.</p>
      </qv-notification-block>
    }
  `,
  styles: `
    qv-entry-fields {
      display: block;
      padding: 0 var(--q-4) var(--q-4);
    }
    qv-notification-block {
      margin: var(--q-4);
      animation: appear 0s 400ms backwards;
    }
    @keyframes appear {
      from {
        visibility: hidden;
      }
    }
  `,
})
export class EntryDetailsComponent {
  readonly view = input.required<BinderView>();

  /**
   * A list of one or none, so that the template's loop can track the refId and build new fields
   * for another entry. Quantity 0 counts as not held.
   */
  protected readonly held = computed(() => {
    const entry = this.view().entries.openCard();
    return entry?.quantity ? [entry] : [];
  });
  private readonly refId = computed(() => this.held()[0]?.refId);

  constructor() {
    // The cleanup runs before the next run and on destruction. Depending on the refId alone, it
    // isn't triggered when the same entry merely gets new details.
    effect((onCleanup) => {
      const { mode } = this.view();
      if (this.refId()) onCleanup(() => mode.writeNotes());
    });
  }
}
