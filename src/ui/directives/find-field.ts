/** The host itself when it is such a field, else the first one inside it or its shadow root. */
export function findField(
  host: HTMLElement,
  selector: 'input' | 'input, textarea',
): HTMLInputElement | HTMLTextAreaElement | null {
  if (host.matches(selector)) return host as HTMLInputElement;
  return (
    host.querySelector<HTMLInputElement>(selector) ??
    host.shadowRoot?.querySelector<HTMLInputElement>(selector) ??
    null
  );
}
