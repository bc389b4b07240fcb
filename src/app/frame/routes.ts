import type { Routes } from '@angular/router';
import { LandingComponent } from './landing/landing.component.ts';

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: '/projects' },
  { path: 'projects', component: LandingComponent },
  {
    path: 'jobs',
    loadComponent: async () => (await import('../jobs/page/jobs.component.ts')).JobsComponent,
  },
  {
    path: 'templates',
    loadComponent: async () => (await import('../jobs/page/job-templates.component.ts')).JobTemplatesComponent,
  },
  {
    path: 'docs',
    loadComponent: async () => (await import('./documents/markdown.component.ts')).MarkdownComponent,
  },
  { path: '**', redirectTo: '/projects' },
];
