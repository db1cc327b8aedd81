import { Component } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { IonApp } from '@ionic/angular/ion-app';
import { provideIonicAngular } from '@ionic/angular/provide';

@Component({ selector: 'app-root', imports: [IonApp], template: '<ion-app />' })
class AppComponent {}

bootstrapApplication(AppComponent, { providers: [provideIonicAngular()] }).catch(console.log);
