import { DestroyRef, inject, signal } from '@angular/core';
import { PlatformService } from '#core';
import { ScopedTimer } from '../events';
import { KeyboardHandOff } from './keyboard-hand-off';

export const SEARCH_FOCUS_CLASS = 'searchbar--has-focus';

/** A tap on a button beside the field may still ask for the focus back this long. */
const BLUR_GRACE_MS = 150;

/** The focus of one search field: its grace after a blur, its hand-off, its word to the platform. */
export class SearchFocus {
  private readonly platform = inject(PlatformService);
  private readonly keyboard = inject(KeyboardHandOff);
  private readonly blurTimer = new ScopedTimer();
  private readonly leaveTimer = new ScopedTimer();
  private readonly hideNoticeTimer = new ScopedTimer();
  private readonly state = signal(false);
  private handOff?: Promise<void>;

  readonly focused = this.state.asReadonly();

  constructor(
    private readonly field: () => HTMLInputElement | undefined,
    /** Whether the document's root may carry the focus class after a hand-off. */
    private readonly hardwareKeyboard: () => boolean,
  ) {
    inject(DestroyRef).onDestroy(() => this.markRoot(false));
  }

  isFocused(): boolean {
    return this.focused() || !!this.handOff;
  }

  isBlurred(): boolean {
    return !this.focused() || this.blurTimer.pending;
  }

  /** Whether keys still go to the field. One that has been left, or is about to be, is done. */
  hasKeys(): boolean {
    return !!this.handOff || (!this.isBlurred() && !this.leaveTimer.pending);
  }

  /** Resolves once the hand-off, if there is one, has ended. */
  async settled(): Promise<void> {
    await this.handOff;
  }

  /** A click or a letter into the field takes back a `leave` that has not happened yet. */
  stay(): void {
    this.leaveTimer.cancel();
  }

  focus(): Promise<void> {
    this.stay();
    this.field()?.focus();
    return this.settled();
  }

  async leave(): Promise<void> {
    if (this.handOff) await this.handOff;
    this.leaveTimer.start(BLUR_GRACE_MS, () => this.field()?.blur());
  }

  /** Handles the field's focus event. Returns whether this is a new focus. */
  onFocus(field: HTMLInputElement): boolean {
    if (this.handOff) return false;
    const fresh = !this.focused();
    this.blurTimer.cancel();
    this.hideNoticeTimer.cancel();
    this.platform._keyboardWillShow$.next(null);
    if (fresh && this.keyboard.needed) {
      // Set first: the hand-off blurs the field before it returns.
      this.handOff = Promise.resolve();
      this.handOff = this.keyboard.run(field).then((focused) => {
        this.handOff = undefined;
        this.state.set(focused);
        this.markRoot(focused && this.hardwareKeyboard());
      });
    } else {
      this.state.set(true);
      this.markRoot(true);
    }
    return fresh;
  }

  /** Handles the field's blur event. Returns whether the blur counts. */
  onBlur(): boolean {
    if (this.blurTimer.pending || this.handOff) return false;
    this.blurTimer.start(BLUR_GRACE_MS, () => this.state.set(false));
    this.hideNoticeTimer.start(0, () => {
      this.platform._keyboardWillHide$.next(null);
      this.markRoot(false);
    });
    return true;
  }

  markRoot(focused: boolean): void {
    document.documentElement.classList.toggle(SEARCH_FOCUS_CLASS, focused);
  }
}
