export * from './login-button-component';
export * from './login-buttons-social-component';
export * from './login-routes';
export * from './modal-aware-directive';
