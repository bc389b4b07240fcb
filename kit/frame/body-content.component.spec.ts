import { TestBed } from '@angular/core/testing';
import { OrvennaAppBodyContentComponent } from './body-content.component.ts';

it('has its natural size until it is given one, and again when it can no longer be resized', async () => {
  const region = TestBed.createComponent(OrvennaAppBodyContentComponent);
  const sizes: (number | undefined)[] = [];
  region.componentInstance.sizeChange.subscribe((size) => sizes.push(size));
  const set = async (inputs: object) => {
    for (const [name, value] of Object.entries(inputs)) region.componentRef.setInput(name, value);
    await region.whenStable();
  };
  await set({ location: 'left', size: 300 });
  await set({ size: 400 });
  await set({ resizable: true });
  await set({ resizable: false });
  expect(sizes).toEqual([undefined, 400, undefined]);
});
