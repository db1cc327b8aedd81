export * from './purchase-options';
export * from './purchase-vendors';
