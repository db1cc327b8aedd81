export * from './identity-service';
export * from './one-tap';
