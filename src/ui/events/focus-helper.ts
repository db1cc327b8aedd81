/** Knows and drops the keyboard focus. */
export class FocusHelper {
  static isElementFocused(tagNames: readonly string[]): boolean {
    const focused = document.activeElement?.tagName.toLowerCase();
    return tagNames.some((name) => name.toLowerCase() === focused);
  }

  static isInputFocused(): boolean {
    return FocusHelper.isElementFocused(['input', 'textarea']);
  }

  static getFocusedElement(tagNames: readonly string[] = []): HTMLElement | null {
    const wanted = !tagNames.length || FocusHelper.isElementFocused(tagNames);
    return wanted ? (document.activeElement as HTMLElement | null) : null;
  }

  /** Leaves the focused text field; false when there is none or it kept the focus. */
  static blur(): boolean {
    if (!FocusHelper.isInputFocused()) return false;
    FocusHelper.getFocusedElement()?.blur();
    return !FocusHelper.isInputFocused();
  }
}
