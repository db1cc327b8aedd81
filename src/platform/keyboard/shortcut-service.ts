import { DestroyRef, DOCUMENT, inject, Service } from '@angular/core';
import { isMac, matchesCombination } from './key-combination';
import { combinationsOf, type Shortcut } from './shortcut';
import { isOnTopPage } from './top-page';

export interface ShortcutScope {
  /** Where the scope stands in the page; a scope without a place holds everywhere. */
  element(): Element | undefined;
  shortcuts(): readonly Shortcut[];
}

const FIELDS = 'input, textarea, select, [contenteditable=""], [contenteditable="true"]';
const PRESSABLE = 'button, a[href], summary, [role="button"], [role="tab"], [role="switch"]';

/** Hands each key press to the topmost visible scope that binds it. */
@Service()
export class ShortcutService {
  private readonly scopes = new Set<ShortcutScope>();

  constructor() {
    const document = inject(DOCUMENT);
    const listener = (event: KeyboardEvent) => this.dispatch(event);
    document.addEventListener('keydown', listener);
    document.defaultView?.addEventListener('keydown', keepFromDialogs, true);
    inject(DestroyRef).onDestroy(() => {
      document.removeEventListener('keydown', listener);
      document.defaultView?.removeEventListener('keydown', keepFromDialogs, true);
    });
  }

  /** Adds a scope above those that are there, until the returned function is called. */
  register(scope: ShortcutScope): () => void {
    this.scopes.add(scope);
    return () => this.scopes.delete(scope);
  }

  /** The shortcuts that can act now, the topmost scope's first. */
  active(): Shortcut[] {
    const scopes = [...this.scopes].reverse();
    const placed = scopes.filter((scope) => {
      const element = scope.element();
      return element && isOnTopPage(element);
    });
    const everywhere = scopes.filter((scope) => !scope.element());
    return [...placed, ...everywhere].flatMap((scope) => scope.shortcuts());
  }

  private dispatch(event: KeyboardEvent): void {
    if (event.defaultPrevented || event.isComposing) return;
    const [target] = event.composedPath();
    const isOn = (selector: string) => target instanceof Element && target.matches(selector);
    // Enter and Space belong to the focused button, or nobody could press it by keyboard.
    if (isOn(PRESSABLE) && (event.key === 'Enter' || event.key === ' ')) return;

    const typing = isOn(FIELDS);
    const mac = isMac();
    const shortcut = this.active().find(
      (candidate) =>
        (!typing || candidate.allowInInputs) &&
        combinationsOf(candidate).some((keys) => matchesCombination(event, keys, mac)),
    );
    if (shortcut?.preventDefault) event.preventDefault();
    shortcut?.command(event);
  }
}

/** An Escape that gives up the letters of an input method closes nothing. */
function keepFromDialogs(event: KeyboardEvent): void {
  if (event.key === 'Escape' && event.isComposing) event.stopImmediatePropagation();
}
