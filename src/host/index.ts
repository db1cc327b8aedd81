export * from './links';
export * from './location';
export * from './login';
export * from './sharing';
export * from './version';
