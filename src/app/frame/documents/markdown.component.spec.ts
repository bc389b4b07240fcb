import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { screen } from '@testing-library/dom';
import { MarkdownComponent } from './markdown.component.ts';

it('shows a document that the keys can scroll at once', async () => {
  vi.stubGlobal('fetch', async () => new Response('# Help'));
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  TestBed.createComponent(MarkdownComponent);
  await screen.findByRole('heading', { name: 'Help' });
  expect(document.activeElement).toBe(screen.getByRole('article'));
  vi.unstubAllGlobals();
});
