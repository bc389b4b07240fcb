import { TestBed } from '@angular/core/testing';
import { fireEvent, screen, waitFor } from '@testing-library/dom';
import type { InspectionEndFace, InspectionImage } from '#cdm';
import { inspectionDocument } from '#test/builders/inspection-document';
import { TestDetailMeasInspectionMpoComponent } from './inspection-mpo.component.ts';
import { TestMeasurementInspectionComponent } from './inspection.component.ts';

const image = (name: string): InspectionImage => ({ dataBase64: btoa(name) });
const zones = [{ name: 'Core', passesAll: false, passesDefects: false, passesScratches: true }];

function result(endFace: Partial<InspectionEndFace>) {
  const cdm = inspectionDocument();
  cdm.tests[0].results.data = { endfaces: [{ overallEvaluationResult: { zones }, ...endFace }] };
  return cdm;
}
/** The type and the content of each picture on screen. */
const pictures = () =>
  screen.queryAllByRole('img').map((each) => {
    const [type, data] = each.getAttribute('src')!.split(';base64,');
    return `${type!.replace('data:image/', '')} ${atob(data!)}`;
  });

it('shows pictures with overlays until they are switched off, also for the next end face', async () => {
  const view = TestBed.createComponent(TestMeasurementInspectionComponent);
  const all = { fiberImage: image('low'), overlaysImage: image('zones'), fiberAndOverlaysImage: image('both') };
  view.componentRef.setInput('detailData', result({ images: { lowMag: all, highMag: { fiberImage: image('high') } } }));
  view.autoDetectChanges();
  expect(pictures()).toEqual(['jpeg low', 'svg+xml zones', 'jpeg high', 'jpeg both']);
  expect((await screen.findAllByText('FAIL')).length).toBe(2);

  fireEvent.click(screen.getByRole('checkbox', { name: 'Fiber And Overlays Image' }));
  await waitFor(() => expect(pictures()).toEqual(['jpeg low', 'jpeg high']));

  view.componentRef.setInput('detailData', result({ images: { lowMag: { fiberImage: image('next') } } }));
  await waitFor(() => expect(pictures()).toEqual(['jpeg next']));
  fireEvent.click(screen.getByRole('checkbox'));
  await screen.findByText('This result has no pictures with overlays.');

  view.componentRef.setInput('detailData', result({ status: 'ignored', overallEvaluationResult: undefined }));
  await screen.findByText('No zones were analyzed.');
});

it('goes through the end faces of a connector by keyboard, and starts again with the next connector', async () => {
  const view = TestBed.createComponent(TestDetailMeasInspectionMpoComponent);
  view.componentRef.setInput('detailData', inspectionDocument({ fibers: 3, ignored: [2], seed: 3 }));
  view.autoDetectChanges();
  const faces = () => screen.getAllByRole('button', { name: /^End face/ });
  expect(faces().map((face) => face.getAttribute('aria-pressed'))).toEqual(['true', 'false', 'false']);

  faces()[0]!.focus();
  for (const shown of ['End face 2', 'End face 3']) {
    fireEvent.keyDown(document.activeElement!, { key: 'ArrowRight' });
    await screen.findByRole('heading', { name: new RegExp(shown) });
  }
  screen.getByRole('heading', { name: /IGNORED/ });
  await screen.findByText('Core'); // the zones are those of the other end faces
  await waitFor(() => expect(screen.getAllByText('--').length).toBe(12));
  fireEvent.click(screen.getByRole('checkbox', { name: 'Fiber And Overlays Image' }));
  await screen.findByRole('img', { name: 'Not inspected' });

  view.componentRef.setInput('detailData', inspectionDocument({ fibers: 2 }));
  await screen.findByRole('heading', { name: /End face 1/ });
  expect((await screen.findAllByRole('img', { name: 'Fiber Image' })).length).toBe(2);
});
