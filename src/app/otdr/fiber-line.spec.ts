import { otdrDocument } from '#test/builders/otdr-document';
import { fiberLine } from './fiber-line.ts';

it.each([
  ['A->B', '→'],
  ['A>B', '→'],
  ['B<-A', '→'],
  ['B->A', '←'],
  ['BiDi', '↔'],
])('draws the direction %s as %s', (direction, arrow) => {
  const document = otdrDocument();
  document.tests[0].results.data.otdrResults!.measuredResults![0]!.direction = direction;
  expect(fiberLine(document).arrow).toBe(arrow);
});
