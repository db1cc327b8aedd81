/*
 * Gives the template what it needs to draw the form for a new notice. The text rows come from a
 * constant field list, while the entered values live in the form that AdminForms holds, so the
 * component keeps no draft of its own. Nothing in the class sends the notice; it just hands
 * NoticeActions to the template. A computed flag follows the form's value and tells the template
 * whether the payload has a target.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { ChoiceRowComponent, DebouncedClickDirective, TextRowComponent } from '#ui';
import { NoticeActions } from '../actions/notice-actions';
import { AdminForms } from '../admin-forms';
import type { NoticeType } from '../clients/admin-client';
import { hasPayloadTarget } from '../notice-rules';

interface NoticeField {
  name: 'title' | 'message' | 'payload' | 'target' | 'image';
  label: string;
  placeholder: string;
  /** Makes it a text area that starts with this many lines. */
  rows?: number;
}

/**
 * The message and the payload set rows, to 2 and 1, and so become text areas. The other three
 * leave it out and stay single-line.
 */
const FIELDS: NoticeField[] = [
  { name: 'title', label: 'Title', placeholder: 'Notification title' },
  {
    name: 'message',
    label: 'Text',
    placeholder: 'Notification message text. Limit 230 characters.',
    rows: 2,
  },
  { name: 'payload', label: 'Data', placeholder: "Data JSON (default 'null').", rows: 1 },
  { name: 'target', label: 'Link', placeholder: 'Target Route / URL' },
  { name: 'image', label: 'Image', placeholder: 'Image URL (JPEG/BMP/PNG - 1MB Max)' },
];

/** Composes a notice. The button that sends it stands in the page's footer. */
@Component({
  selector: 'app-notify-segment',
  imports: [ChoiceRowComponent, DebouncedClickDirective, IonButton, IonCheckbox, TextRowComponent],
  templateUrl: './notify-segment-component.html',
  styleUrl: './segment.css',
  styles: `
    ion-checkbox {
      width: 100%;
      min-height: 52px;
    }
    ion-checkbox::part(label) {
      white-space: normal;
    }
    small {
      display: block;
      color: var(--q-text-2);
      font-size: var(--q-type-small);
    }
    .pressable {
      cursor: pointer;
    }
    .pressable[aria-disabled='true'] {
      color: var(--q-text-off);
      pointer-events: none;
    }
  `,
})
export class NotifySegmentComponent {
  protected readonly actions = inject(NoticeActions);
  protected readonly forms = inject(AdminForms);
  /**
   * Read once when the component is made, so it keeps pointing at these controls for as long as
   * the component lives.
   */
  protected readonly controls = this.forms.notifyForm.controls;

  protected readonly fields = FIELDS;
  protected readonly types: NoticeType[] = ['quivaneUpdates', 'critical'];
  /**
   * Whatever isn't 'critical' is labelled "General", so a type added to the list above needs a
   * case here to get a name of its own.
   */
  protected readonly nameOf = (type: NoticeType) => (type === 'critical' ? 'Critical' : 'General');
  protected readonly hasTarget = computed(() => hasPayloadTarget(this.forms.notify().value));
}
