/*
 * Starts a minimal Ionic application: a root with a router outlet, and one page with a single
 * link, drawn through the same framework layers that a full application needs.
 */
import { Component } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { provideIonicAngular } from '@ionic/angular/provide';

/** The reference for the start: the least that an Ionic application shows. */
@Component({
  selector: 'app-blank-page',
  imports: [IonContent],
  template: '<ion-content><a class="tile" href="/">Tile</a></ion-content>',
})
class BlankPage {}

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet],
  template: '<ion-app><ion-router-outlet /></ion-app>',
})
class BlankApp {}

// The catch-all route shows the page at whatever path it is served from, and a failed start is
// printed to the console.
bootstrapApplication(BlankApp, {
  providers: [provideIonicAngular(), provideRouter([{ path: '**', component: BlankPage }])],
}).catch(console.error);
