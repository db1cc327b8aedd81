// What the release takes for the entry "@ionic/angular/common" (`fileReplacements` in
// angular.json). The package's own entry re-exports by name, which ties all these files together
// and brings @angular/forms into the first load.
export * from '../node_modules/@ionic/angular/dist/common/directives/control-value-accessors';
export * from '../node_modules/@ionic/angular/dist/common/directives/navigation/back-button';
export * from '../node_modules/@ionic/angular/dist/common/directives/navigation/nav';
export * from '../node_modules/@ionic/angular/dist/common/directives/navigation/nav-params';
export * from '../node_modules/@ionic/angular/dist/common/directives/navigation/router-link-delegate';
export * from '../node_modules/@ionic/angular/dist/common/directives/navigation/router-outlet';
export * from '../node_modules/@ionic/angular/dist/common/directives/navigation/tabs';
export * from '../node_modules/@ionic/angular/dist/common/overlays/modal';
export * from '../node_modules/@ionic/angular/dist/common/overlays/popover';
export * from '../node_modules/@ionic/angular/dist/common/providers/angular-delegate';
export * from '../node_modules/@ionic/angular/dist/common/providers/config';
export * from '../node_modules/@ionic/angular/dist/common/providers/dom-controller';
export * from '../node_modules/@ionic/angular/dist/common/providers/menu-controller';
export * from '../node_modules/@ionic/angular/dist/common/providers/nav-controller';
export * from '../node_modules/@ionic/angular/dist/common/providers/platform';
export * from '../node_modules/@ionic/angular/dist/common/utils/overlay';
export * from '../node_modules/@ionic/angular/dist/common/utils/proxy';
export * from '../node_modules/@ionic/angular/dist/common/utils/routing';
export * from '../node_modules/@ionic/angular/dist/common/utils/util';
