export * from './preferences/preferences-routes-detail-module';
export * from './about/about-page-modules';
