import { inject, Injector, Service } from '@angular/core';
import { firstValueFrom, map, takeUntil, timer } from 'rxjs';
import { PlatformService } from '#core';
import { Threads } from '#util';

const INPUT_CLASS = 'qv-search-bar--virtual';
const KEYBOARD_RISE_MS = 500;

/**
 * In an installed web app iOS shoves the whole page up to make room for a focused field. So an
 * input off screen takes the focus first and passes it on once the keyboard stands.
 */
@Service()
export class KeyboardHandOff {
  private readonly platform = inject(PlatformService);
  private readonly injector = inject(Injector);
  private button?: Promise<() => void>;

  readonly needed = this.platform.is('ios', 'pwa', 'mobile', 'mobileweb');

  /** Resolves when the field has the focus, or with false when the keyboard was closed meanwhile. */
  async run(field: HTMLInputElement): Promise<boolean> {
    const standIn = this.offScreenInput(field);
    standIn.focus();
    const risen = timer(KEYBOARD_RISE_MS).pipe(
      map(() => true),
      takeUntil(this.platform.keyboardDidHide$),
    );
    if (!(await firstValueFrom(risen, { defaultValue: false }))) return false;

    // Nor does the page move for a field that is out of view at the moment it is focused.
    field.style.transform = 'translateY(-99999px)';
    await Threads.yield();
    field.focus();
    field.style.transform = '';
    if (standIn.value) {
      field.value = standIn.value;
      field.dispatchEvent(new Event('input'));
    }
    return true;
  }

  /** Shows the floating button above the on-screen keyboard, unless it is there. */
  showButton(onPress: () => void): void {
    this.button ??= import('./keyboard-toggle-component').then(({ KeyboardToggleComponent }) =>
      KeyboardToggleComponent.show(this.injector, onPress),
    );
  }

  removeButton(): void {
    void this.button?.then((remove) => remove());
    this.button = undefined;
  }

  /** The one such input of the document, set up to raise the same keyboard as the field. */
  private offScreenInput(field: HTMLInputElement): HTMLInputElement {
    let input = document.querySelector<HTMLInputElement>(`.${INPUT_CLASS}`);
    if (!input) {
      input = Object.assign(document.createElement('input'), {
        className: INPUT_CLASS,
        tabIndex: -1,
        ariaLabel: 'Search',
      });
      input.style.cssText = `position: absolute; top: 0; left: -99999px; z-index: -1; pointer-events: none; font-size: 16px`;
    }
    // Inside the field's own overlay, whose focus trap would otherwise pull the focus back.
    (field.closest('ion-modal, ion-popover, ion-app') ?? document.body).append(input);
    for (const name of ['type', 'autocomplete', 'autocorrect', 'spellcheck']) {
      input.setAttribute(name, field.getAttribute(name) ?? 'off');
    }
    input.value = '';
    return input;
  }
}
