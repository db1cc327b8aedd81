export * from './account-field-component';
export * from './credential-rules';
export * from './form-messages-component';
export * from './one-attempt';
export * from './password-toggle-component';
