export * from './uuids';
