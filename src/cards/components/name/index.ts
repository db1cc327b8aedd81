export * from './card-name-component';
export * from './spoken-name';
