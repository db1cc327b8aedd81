/*
 * Describes what can be tapped or has focus in a page by a label and the tags around it, and
 * judges from those two strings alone whether it edits something. The functions given to
 * `evaluate` run in the browser and can't reach this module's variables, so the selector is passed
 * in as an argument.
 */
import type { Page } from '@playwright/test';

export interface Control {
  x: number;
  y: number;
  label: string;
  /** The tags of the components around it, from the inside out. */
  within: string;
}

/** The controls that a finger could reach now: in view, enabled and not covered. */
export function reachableControls(page: Page): Promise<Control[]> {
  const selector = [
    'a[href], button, input, textarea, summary, [tabindex="0"]',
    '[role=button], [role=tab], [role=option], [role=menuitem], [role=link]',
    'ion-button, ion-item.ion-activatable, ion-chip, ion-segment-button, ion-tab-button',
    'ion-toggle, ion-checkbox, ion-radio, ion-select, ion-menu-button, ion-back-button',
  ].join();
  return page.evaluate(
    (selector) =>
      Array.from(document.querySelectorAll<HTMLElement>(selector)).flatMap((control) => {
        const { left, top, width, height } = control.getBoundingClientRect();
        const [x, y] = [left + width / 2, top + height / 2];
        // Gives the topmost element at the centre, or null when that point is outside the
        // viewport. A control with no width or height is skipped.
        const hit = width && height ? document.elementFromPoint(x, y) : null;
        if (!hit || !control.contains(hit) || control.matches(':disabled, [aria-disabled=true]'))
          return [];
        // Web components may keep the labelled element in their shadow root, where the host's own
        // properties don't show it.
        const named = control.shadowRoot?.querySelector('[aria-label]') ?? control;
        // Uses `||` so that an empty string also falls through to the next source.
        const label = named.ariaLabel || control.title || control.innerText || control.localName;
        const tags: string[] = [];
        // Starts at the element hit, not at the control, so components inside the control are
        // listed too.
        for (let outer: Element | null = hit; outer; outer = outer.parentElement) {
          if (/^(app|qv)-|^ion-(alert|action-sheet|toast)/.test(outer.localName))
            tags.push(outer.localName);
        }
        return [
          { x, y, label: label.replace(/\s+/g, ' ').trim().slice(0, 60), within: tags.join(' ') },
        ];
      }),
    selector,
  );
}

/** What has the keys now. */
export function focusedControl(
  page: Page,
): Promise<Pick<Control, 'label' | 'within'> & { isField: boolean }> {
  return page.evaluate(() => {
    const focused = document.activeElement as HTMLElement;
    const named = focused.shadowRoot?.querySelector('[aria-label]') ?? focused;
    const tags: string[] = [];
    for (let outer: Element | null = focused; outer; outer = outer.parentElement)
      tags.push(outer.localName);
    // The body has focus when nothing else does, and its text would be that of the whole page.
    const label =
      named.ariaLabel || (focused === document.body ? '' : focused.innerText.slice(0, 60));
    return { label, within: tags.join(' '), isField: focused.matches('input, textarea') };
  });
}

/**
 * A bare "Edit" doesn't match but "Edit mode" does, and so do "+" and "-1". "Saved" fails at the
 * word boundary.
 */
const EDITING_LABEL =
  /^[+−-]\d*$|\b(add(?! \/)|remove|delete|increase|decrease|move|save|undo|restore|revert|discard|import|replace|clone|archive|new|create|(set|use|edit|mark) \w+|make (public|private))\b/i;
const EDITING_PLACE =
  /quantity|edit-details|edit-notes|(binder|decklist)-add|manage-tags|entry-details|details-form|picker/;

/** Whether the control is there to change a deck or a binder. */
export function isEditingControl({ label, within }: Pick<Control, 'label' | 'within'>): boolean {
  return EDITING_LABEL.test(label) || EDITING_PLACE.test(within);
}
