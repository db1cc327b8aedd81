/*
 * Draws a labelled text field that reports each edit and leaves the value to its parent. `rows`
 * picks the element: a textarea for a count above zero, otherwise an input of one line, which
 * alone takes `name` and reports Enter. Both emit their whole text through `edited`. The visible
 * caption is hidden from screen readers, so that they don't read it besides `fieldLabel`.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import type { Nil } from '#util';

/** A text field under its label. It has several lines, and grows with its text, if given `rows`. */
@Component({
  selector: 'qv-text-row',
  template: `
    <div class="stacked">
      <span class="caption" aria-hidden="true">{{ label() }}</span>
      @if (rows(); as count) {
        <textarea
          #area
          [attr.aria-invalid]="invalid() || null"
          [attr.aria-label]="fieldLabel()"
          [attr.maxlength]="maxLength()"
          [style.min-height]="'calc(' + count + 'lh + 20px)'"
          [placeholder]="placeholder()"
          [readOnly]="readonly()"
          [value]="value() ?? ''"
          (input)="edited.emit(area.value)"
        ></textarea>
      } @else {
        <input
          #line
          [attr.aria-invalid]="invalid() || null"
          autocomplete="off"
          autocorrect="off"
          [attr.name]="name()"
          [attr.aria-label]="fieldLabel()"
          [attr.maxlength]="maxLength()"
          [placeholder]="placeholder()"
          [readOnly]="readonly()"
          [value]="value() ?? ''"
          (input)="edited.emit(line.value)"
          (keydown.enter)="submit($event)"
        />
      }
    </div>
  `,
  styleUrl: './form-rows.css',
  styles: `
    input,
    textarea {
      display: block;
      width: 100%;
      min-height: var(--q-control-touch);
      padding: 10px var(--q-3);
      border: 0;
      border-radius: var(--q-round-m);
      outline-offset: -2px;
      background: var(--q-raised);
      box-shadow: var(--q-edge);
      color: var(--q-text);
      font: inherit;
      font-size: var(--q-type-touch);
    }
    textarea {
      field-sizing: content;
      resize: vertical;
    }
    [aria-invalid] {
      outline: 2px solid var(--q-down);
    }
    ::placeholder {
      color: var(--q-text-3);
    }
  `,
})
export class TextRowComponent {
  readonly label = input.required<string>();
  /** The field's name for screen readers. */
  readonly fieldLabel = input.required<string>();
  /**
   * Written to the element when the binding changes. If the parent answers an edit with the same
   * value as before, Angular sees no change and the typed text stays.
   */
  readonly value = input<string | Nil>();
  readonly name = input<string>();
  readonly placeholder = input('');
  /**
   * The least height in lines: 3 gives `calc(3lh + 20px)`, where 20px matches the padding above
   * and below. Zero counts as unset.
   */
  readonly rows = input<number>();
  /**
   * The native attribute limits what the user enters; it does not shorten a longer `value`.
   */
  readonly maxLength = input<number>();
  readonly readonly = input(false, { transform: booleanAttribute });
  /**
   * Bound as true or null, so that the attribute is absent on a valid field. The outline hangs on
   * its mere presence, and 'false' would draw it too.
   */
  readonly invalid = input(false, { transform: booleanAttribute });

  readonly edited = output<string>();
  /** Enter was pressed in a field of one line. */
  readonly submitted = output();

  protected submit(event: Event): void {
    // While an input method is composing, Enter confirms the text being composed and must not
    // submit.
    if (!(event as KeyboardEvent).isComposing) this.submitted.emit();
  }
}
