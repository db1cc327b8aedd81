/*
 * Starts the gallery as a standalone Angular application with its own routes. The feedback overlay
 * is replaced by a stub that is never visible, and a failed start is logged to the console.
 */
import { provideHttpClient } from '@angular/common/http';
import { Component, inject, ViewContainerRef } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter, RouterOutlet } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { provideIonicAngular } from '@ionic/angular/provide';
import { FEEDBACK_OVERLAY } from '#navigation';
import { DynamicComponentService, provideGestures } from '#platform';
import { GALLERY_ROUTES } from './routes';

/** Shows the shared pieces one by one, to be looked at and tested in a real browser. */
@Component({
  selector: 'app-root',
  imports: [IonApp, RouterOutlet],
  template: '<ion-app><router-outlet /></ion-app>',
})
class Gallery {
  constructor() {
    // Done in the constructor, before the router outlet renders a page, so the service has its
    // container by the time a page can ask for it.
    inject(DynamicComponentService).setRootViewContainerRef(inject(ViewContainerRef));
  }
}

bootstrapApplication(Gallery, {
  providers: [
    provideIonicAngular(),
    provideGestures(),
    { provide: FEEDBACK_OVERLAY, useValue: { visible: () => false } },
    provideHttpClient(),
    provideRouter(GALLERY_ROUTES),
  ],
}).catch(console.error);
