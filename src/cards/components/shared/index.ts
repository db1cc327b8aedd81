export * from './card-aspect-ratio';
export * from './card-assets';
export * from './card-picture';
export * from './claim-event';
export * from './entry-key';
export * from './whole-number';
export * from './once-per-press';
export * from './mana-fill';
