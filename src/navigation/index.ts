export * from './back';
export * from './outlets';
export * from './portals';
export * from './progress';
