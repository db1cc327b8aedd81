export * from './pictured-card';
export * from './menu-bench';
