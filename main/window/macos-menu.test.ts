import assert from 'node:assert/strict';
import { test } from 'node:test';
import { buildMacOSMenuTemplate } from './macos-menu.ts';

test('the menu has each report once, and passes the whole report on', () => {
  const report = { id: 'r1', menuName: 'Summary', content: 'summary' };
  const menus = buildMacOSMenuTemplate([report]);
  const reports = menus.find(({ label }) => label === 'Reports')?.entries;
  assert.deepEqual(reports, [{ label: 'Summary', action: 'report-item', args: [report] }]);
  const actions = menus.flatMap(({ entries }) => entries).flatMap((entry) => ('action' in entry ? [entry.action] : []));
  assert.equal(new Set(actions).size, actions.length);
});
