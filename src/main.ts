import { provideHttpClient, withFetch } from '@angular/common/http';
import { ErrorHandler, provideBrowserGlobalErrorListeners, provideZoneChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter, RouteReuseStrategy, withRouterConfig } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideIonicAngular } from '@ionic/angular/provide';
import { AppComponent } from './app/app.component';
import { AppErrorHandler } from './app/error-handler';
import { routes } from './app/routes';
import { pages } from './pages';
import { guardFields } from './platform/fields';
import { lendStorage } from './platform/lent-storage';
import { asSent } from './platform/links';
import { answerByEnter, showPageBehind } from './platform/prompts';
import { loadSettings } from './platform/settings';

lendStorage();

// A remembered login opens the home page, whose files so come while the app starts. Asked for from here itself they would
// cost more than they save: the browser reads this whole file again to note the line.
if (localStorage.getItem('V_CRED') === 'YES') queueMicrotask(() => pages['new-task-in']().catch(() => undefined));

// The bare address opens the login page. Its route would say so, too, but only by way of an error, which takes longer.
const address = new URL(location.href);
if (location.href.replace(/[?#].*/, '') === document.baseURI) address.pathname += 'login';
// Only links in messages have a query.
address.search = asSent(address.search);
if (address.href !== location.href) history.replaceState(history.state, '', address);

guardFields();
answerByEnter();
showPageBehind();

// The user's state takes its endpoints from the settings when it is made, so they come first.
void loadSettings().then(() =>
  bootstrapApplication(AppComponent, {
    providers: [
      provideBrowserGlobalErrorListeners(),
      provideZoneChangeDetection({ eventCoalescing: true }),
      provideHttpClient(withFetch()),
      provideIonicAngular({ mode: 'md', animated: !matchMedia('(prefers-reduced-motion: reduce)').matches }),
      // Whoever is kept on a page by an open list can still go back from it afterwards.
      provideRouter(routes, withRouterConfig({ canceledNavigationResolution: 'computed' })),
      { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
      { provide: ErrorHandler, useClass: AppErrorHandler },
    ],
  }),
);
