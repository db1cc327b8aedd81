/**
 * Makes the file a module, though it exports no names.
 */
export {};
