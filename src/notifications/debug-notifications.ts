/** Set to true to follow the push code's progress in the console. */
export const DEBUG_NOTIFICATIONS: boolean = false;

export function debugNotifications(
  source: 'PUSH' | 'WEB PUSH' | 'NATIVE PUSH' | 'LOCAL',
  ...details: unknown[]
): void {
  if (DEBUG_NOTIFICATIONS) console.log(`${source}:`, ...details);
}
