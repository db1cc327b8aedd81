type Listeners = { [Name in keyof DocumentEventMap]?: (event: DocumentEventMap[Name]) => void };

/** Sees the events before any element does, until the returned function is called. */
export function listenOn(document: Document, listeners: Listeners): () => void {
  const entries = Object.entries(listeners) as [string, EventListener][];
  for (const [name, listener] of entries) document.addEventListener(name, listener, true);
  return () => {
    for (const [name, listener] of entries) document.removeEventListener(name, listener, true);
  };
}
