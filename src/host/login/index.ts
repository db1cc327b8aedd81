export * from './login-controller';
export * from './login-options';
export * from './signup-messages';
export * from './signup-wizard-service';
