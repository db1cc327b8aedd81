export * from './card-faces-pipe';
export * from './card-is-pipe';
export * from './card-language-pipe';
export * from './card-name-pipe';
export * from './card-stack-pipe';
export * from './sort-colors-pipe';
