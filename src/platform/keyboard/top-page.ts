const OVERLAYS = 'ion-modal, ion-alert, ion-action-sheet, ion-popover, ion-loading';
const OPEN_MENU = 'ion-menu.show-menu:not(.menu-pane-visible)';

function depthOf(overlay: Element): number {
  return (overlay as Element & { overlayIndex?: number }).overlayIndex ?? 0;
}

function zIndexOf(element: Element): number {
  return Number((element as HTMLElement).style.zIndex);
}

/** The dialog, sheet or side menu that covers all else, if any. Toasts cover nothing. */
export function topOverlay(document: Document): Element | null {
  const shown = [...document.querySelectorAll(`:is(${OVERLAYS}):not(.overlay-hidden)`)];
  const top = shown.sort((a, b) => depthOf(a) - depthOf(b)).at(-1);
  const menu = document.querySelector(OPEN_MENU);
  // The tools menu is raised above a sheet that stays open.
  return !top || (menu && zIndexOf(menu) > zIndexOf(top)) ? menu : top;
}

/** Whether the element is in the document, and not on a page that was left. */
export function isOnCurrentPage(element: Element): boolean {
  return element.isConnected && !element.closest('.ion-page-hidden');
}

/** Whether keys are meant for this element: its page has not been left, and no overlay covers it. */
export function isOnTopPage(element: Element): boolean {
  if (!isOnCurrentPage(element)) return false;
  return topOverlay(element.ownerDocument)?.contains(element) ?? true;
}
