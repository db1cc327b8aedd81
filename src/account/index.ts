export * from './login';
export * from './overview';
export * from './signup';
export * from './splash';
