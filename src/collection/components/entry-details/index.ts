export * from './entry-choice-component';
export * from './entry-fields-component';
export * from './stored-value-directive';
