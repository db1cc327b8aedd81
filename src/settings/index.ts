export * from './preferences/preferences-routes-detail-module';
