export * from './card-assets';
export * from './card-picture';
export * from './claim-event';
