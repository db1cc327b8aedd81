import type { Routes } from '@angular/router';

const loadComponent = () => import('./login-page').then((m) => m.LoginPage);

export const LoginPageModule: Routes = [{ path: '', loadComponent }];

/** The pages of the modal outlet. */
export const ModalRoutesDetailModule: Routes = [{ path: 'login', loadComponent }];
