import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { AppComponent } from './app.component.ts';

it('shows the name of the program', async () => {
  TestBed.createComponent(AppComponent);
  await screen.findByRole('heading', { name: 'Lumatrace' });
});
