import { bootstrapApplication } from '@angular/platform-browser';
import { capturePwaInstallPrompt } from '#platform';
import { AppComponent } from './app/app-component';
import { AppModule } from './app/app-module';
import { APP_ROUTES } from './app/app-routes';
import { AppRoutingModule } from './app/app-routing-module';

capturePwaInstallPrompt();

// A page that the browser has kept for its back button holds old data, and its storage is closed.
addEventListener('pageshow', ({ persisted }) => {
  if (persisted) location.reload();
});

bootstrapApplication(AppComponent, {
  providers: [AppRoutingModule.forRoot(APP_ROUTES), AppModule],
}).catch(console.log);
