export * from './pictured-card';
