export * from './precons/precon-list';
