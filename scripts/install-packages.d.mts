/**
 * Types `installPackages` for TypeScript callers; it returns nothing and reports failure by
 * throwing.
 */
export function installPackages(...names: string[]): void;
