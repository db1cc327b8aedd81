/**
 * Marks the file as a module, with nothing to import from it.
 */
export {};
