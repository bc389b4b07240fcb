import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app.component.ts';

export const start = () => bootstrapApplication(AppComponent);
