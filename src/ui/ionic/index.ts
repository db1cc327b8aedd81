export * from './back-button-element-directive';
export * from './content-element-directive';
export * from './content-scroll-pipe';
export * from './content-scroll-styles';
export * from './range-value-pipe';
export * from './scroll-lock';
export * from './ionic-extensions-module';
