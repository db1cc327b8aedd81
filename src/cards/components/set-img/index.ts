export * from './set-img-component';
export * from './set-img-url-pipe';
export * from './digital-logo-component';
