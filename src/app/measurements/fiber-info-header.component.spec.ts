import { TestBed } from '@angular/core/testing';
import type { SpectralConfiguration } from '#cdm';
import { pmdDocument } from '#test/builders/dispersion-documents';
import { FiberInfoHeaderComponent } from './fiber-info-header.component.ts';

it.each<[SpectralConfiguration | undefined, string, string[]]>([
  [{ fiber: { fiberId: 'F01', number: 12 }, fiberLengthM: 250 }, 'km', ['F01 12', '0.250']],
  [{ fiber: { number: 3 }, fiberLengthM: 250 }, 'ft', ['-- 3', '820.2']],
  [{ fiber: { number: 0 } }, 'm', ['--', '0.00']],
  [undefined, 'km', ['--', '0.000']],
])('shows the fibre and length of %o in %s', (configuration, unit, shown) => {
  const cdm = pmdDocument();
  cdm.tests[0].configuration = configuration;
  const header = TestBed.createComponent(FiberInfoHeaderComponent);
  header.componentRef.setInput('detailData', cdm);
  header.componentRef.setInput('distanceUnits', unit);
  header.detectChanges();
  const values = [...header.nativeElement.querySelectorAll('span')].map((each: Element) => each.textContent?.trim());
  expect(values.slice(3)).toEqual(shown);
  expect(header.nativeElement.textContent).toContain(`Fiber Length (${unit})`);
});
