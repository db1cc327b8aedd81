/**
 * For Tab in an open `ion-menu`. Ionic's focus trap answers Tab on the last control by focusing that
 * control again; this sends the focus back to the start of the menu instead.
 */
export function wrapTabKey({ currentTarget: menu }: Event): void {
  if (!(menu instanceof HTMLElement)) return;
  let hasLeft = false;
  const note = ({ relatedTarget: next }: FocusEvent) => {
    hasLeft ||= next instanceof Node && !menu.contains(next);
  };
  menu.addEventListener('focusout', note);
  // By then the browser has moved the focus, and Ionic has fetched it back.
  setTimeout(() => {
    menu.removeEventListener('focusout', note);
    if (hasLeft) menu.focus();
  });
}
