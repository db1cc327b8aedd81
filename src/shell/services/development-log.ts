import { Environment } from '#core';

/** A logger that speaks in development builds only, with the prefix before every line. */
export function developmentLog(prefix: string): (...values: unknown[]) => void {
  return (...values) => {
    if (!Environment.production && !Environment.test) console.log(prefix, ...values);
  };
}
