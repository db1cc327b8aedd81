/** The universal-time day of an ISO text as "2024-12-30"; a text without a zone keeps its own day. */
export function dayOf(text: string | null | undefined): string | undefined {
  if (!text) return undefined;
  const hasZone = /T.*(Z|[+-]\d\d:?\d\d)$/i.test(text);
  const date = new Date(hasZone ? text : text.slice(0, 10));
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString().slice(0, 10);
}
