/** One byte in nine of a compressed file is a control character; a text has next to none. */
const MAX_CONTROL_SHARE = 0.02;
const TOLERATED_CONTROLS = 3;

/** Whether a "text" is an image or the like, whose stray letters could pass for a card's name. */
export function isBinary(text: string): boolean {
  const controls = text.match(/[^\P{Cc}\s]/gu)?.length ?? 0;
  return controls > Math.max(TOLERATED_CONTROLS, text.length * MAX_CONTROL_SHARE);
}
