import {
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { closeCircle } from 'ionicons/icons';
import type { TextControl } from './credential-rules';

/** The names by which browsers and password managers tell what a field is for. */
export type FieldPurpose = 'username' | 'email' | 'current-password' | 'new-password' | 'name';

let fieldCount = 0;

/** A labelled field for an address, a password or a name. */
@Component({
  selector: 'qv-account-field',
  imports: [IonIcon],
  templateUrl: './account-field-component.html',
  styleUrl: './account-field-component.css',
})
export class AccountFieldComponent {
  readonly control = input.required<TextControl>();
  readonly purpose = input.required<FieldPurpose>();
  readonly label = input.required<string>();
  /** The label for screen readers, where the visible one says too little by itself. */
  readonly spokenLabel = input<string>();
  readonly hideLabel = input(false, { transform: booleanAttribute });
  readonly placeholder = input('');
  /** Shows a password as plain text. */
  readonly revealed = input(false);
  /** A hidden password cannot be proofread, so typing into one that was left starts it anew. */
  readonly clearOnEdit = input(true, { transform: booleanAttribute });
  /** Rewrites the text as it is typed. */
  readonly tidy = input<(text: string) => string>((text) => text);
  /** Stands under the field once it has been left with a value that breaks its rules. */
  readonly problem = input<string>();

  readonly edited = output();

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private wasLeft = false;

  protected readonly id = `account-field-${++fieldCount}`;
  protected readonly isFilled = signal(false);
  protected readonly isWrong = signal(false);
  protected readonly isHidden = computed(
    () => this.purpose().endsWith('password') && !this.revealed(),
  );
  protected readonly isAddress = computed(() => ['username', 'email'].includes(this.purpose()));

  constructor() {
    addIcons({ closeCircle });
    effect((onCleanup) => {
      const control = this.control();
      const field = this.field().nativeElement;
      const show = () => {
        if (field.value !== control.value) field.value = control.value;
        field.disabled = control.disabled;
        this.isFilled.set(!!control.value);
        this.isWrong.set(control.invalid && control.touched && control.dirty);
      };
      show();
      const following = control.events.subscribe(show);
      onCleanup(() => following.unsubscribe());
    });
  }

  protected onBeforeInput(field: HTMLInputElement, { inputType }: InputEvent): void {
    // Enter is announced as an input too, but sends the password instead of editing it.
    if (inputType === 'insertLineBreak') return;
    if (this.wasLeft && this.isHidden() && this.clearOnEdit() && field.value) this.take('');
    this.wasLeft = false;
  }

  protected onInput(field: HTMLInputElement): void {
    const { value, selectionStart } = field;
    const tidy = this.tidy();
    this.take(tidy(value));
    if (field.value === value) return;
    // Writing the value has sent the caret to the end.
    const caret = tidy(value.slice(0, selectionStart ?? undefined)).length;
    field.setSelectionRange(caret, caret);
  }

  protected onBlur(): void {
    this.wasLeft = true;
    this.control().markAsTouched();
  }

  protected clear(field: HTMLInputElement): void {
    this.take('');
    field.focus();
  }

  private take(text: string): void {
    this.control().markAsDirty();
    this.control().setValue(text);
    this.edited.emit();
  }
}
