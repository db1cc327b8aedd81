export * from './login-buttons-social-component';
export * from './login-routes';
