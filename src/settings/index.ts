export * from './admin/admin-tools-page-module';
export * from './preferences/preferences-routes-detail-module';
export * from './about/about-page-modules';
