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
import { followPages } from './platform/page-focus';
import { answerByEnter, showPageBehind } from './platform/prompts';
import { loadSettings } from './platform/settings';

lendStorage();

// With a remembered login the app opens the home page, so its files are loaded while the app starts. The microtask
// saves time: for an import that is called directly here, the browser reads this whole file again to note its line.
if (localStorage.getItem('V_CRED') === 'YES') queueMicrotask(() => pages['new-task-in']().catch(() => undefined));

// The bare address opens the login page. The routes would lead there, too, but only after an error, which takes longer.
const address = new URL(location.href);
if (location.href.replace(/[?#].*/, '') === document.baseURI) address.pathname += 'login';
// Only links in messages have a query. It may have been changed on its way.
address.search = asSent(address.search);
if (address.href !== location.href) history.replaceState(history.state, '', address);

guardFields();
answerByEnter();
showPageBehind();
followPages();

// The settings are loaded first, because the user's state reads its endpoints from them when it is created.
void loadSettings().then(() =>
  bootstrapApplication(AppComponent, {
    providers: [
      provideBrowserGlobalErrorListeners(),
      provideZoneChangeDetection({ eventCoalescing: true }),
      provideHttpClient(withFetch()),
      provideIonicAngular({ mode: 'md', animated: !matchMedia('(prefers-reduced-motion: reduce)').matches }),
      // Keeps the browser history correct when an open list has stopped a Back, so that the next Back works.
      provideRouter(routes, withRouterConfig({ canceledNavigationResolution: 'computed' })),
      { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
      { provide: ErrorHandler, useClass: AppErrorHandler },
    ],
  }),
);
