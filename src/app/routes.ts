import type { Routes } from '@angular/router';
import { LandingComponent } from './frame/landing/landing.component.ts';

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: '/projects' },
  { path: 'projects', component: LandingComponent },
  {
    path: 'jobs',
    loadComponent: async () => (await import('./frame/coming-page.component.ts')).ComingPageComponent,
    data: { heading: $localize`Job Manager` },
  },
  {
    path: 'templates',
    loadComponent: async () => (await import('./frame/coming-page.component.ts')).ComingPageComponent,
    data: { heading: $localize`Job Templates` },
  },
  {
    path: 'docs',
    loadComponent: async () => (await import('./frame/documents/markdown.component.ts')).MarkdownComponent,
  },
  { path: '**', redirectTo: '/projects' },
];
