export * from './login-button-component';
export * from './login-controller';
export * from './login-options';
export * from './modal-aware-directive';
export * from './sign-in-expired-component';
export * from './signup-messages';
export * from './signup-wizard-service';
