/**
 * Calls `end` if the browser keeps this page for its back button before the returned function is
 * called. Safari then keeps an open database transaction as it stands too, and with it blocks the
 * writes of all other pages. Writes that are committed at once block nobody.
 */
export function endWhenKept(end: () => void): () => void {
  const listen = ({ persisted }: PageTransitionEvent) => {
    if (persisted) end();
  };
  window.addEventListener('pagehide', listen);
  return () => window.removeEventListener('pagehide', listen);
}

/** Aborts a transaction in that case, unless it has ended by itself. */
export function abortWhenKept(transaction: IDBTransaction): void {
  const forget = endWhenKept(() => {
    // Nobody is to hear of it: the page stands still, and loads anew if it is shown again.
    transaction.onabort = null;
    transaction.abort();
  });
  transaction.addEventListener('complete', forget);
  transaction.addEventListener('abort', forget);
}
