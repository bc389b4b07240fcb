import type { ProjectTreeNode } from '#bridge/db';
import { breadcrumbs } from './breadcrumbs.ts';

it('names the levels of the path as the profile does', () => {
  const node = (id: string, ancestors: string[], ...children: ProjectTreeNode[]) =>
    ({ id, name: id, ancestors, children }) as unknown as ProjectTreeNode;
  const shelf = node('shelf', ['ring', 'site', 'room']);
  const ring = node('ring', [], node('other', ['ring']), node('site', ['ring'], node('room', ['ring', 'site'], shelf)));
  const profile = { name: 'Own', levels: ['Project', 'Site', '', 'Shelf'] };
  const shown = (active: ProjectTreeNode) =>
    breadcrumbs(ring, active, profile).map(({ alias, node }) => [alias, node.id]);

  expect(shown(shelf)).toEqual([
    ['Project', 'ring'],
    ['Site', 'site'],
    ['Level 2', 'room'],
    ['Shelf', 'shelf'],
  ]);
  expect(shown(ring)).toEqual([['Project', 'ring']]);
  expect(breadcrumbs(ring, shelf, { name: 'None', levels: [] })).toEqual([]);
});
