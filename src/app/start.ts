import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app.component.ts';
import { frameProviders } from './frame/providers.ts';

export const start = () => bootstrapApplication(AppComponent, { providers: [frameProviders] });
