export * from './choice-component';
export * from './multi-choice-component';
