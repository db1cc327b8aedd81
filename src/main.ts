/*
 * Starts the Angular application with its routes and providers, and logs a failed start to the
 * console.
 */
import { bootstrapApplication } from '@angular/platform-browser';
import { capturePwaInstallPrompt } from '#platform';
import { AppComponent } from './app/app-component';
import { AppModule } from './app/app-module';
import { APP_ROUTES } from './app/app-routes';
import { AppRoutingModule } from './app/app-routing-module';

// Comes before the bootstrap, since the browser may offer installation before Angular is running.
capturePwaInstallPrompt();

bootstrapApplication(AppComponent, {
  providers: [AppRoutingModule.forRoot(APP_ROUTES), AppModule],
}).catch(console.log);
