export * from './card-symbol-component';
export * from './text-to-symbols';
