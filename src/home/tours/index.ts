export * from './home-tours';
