import { applyNotice, noNotice } from './apply-notice.ts';

it('keeps the buttons of an earlier notice under the text of a later one', () => {
  const offered = applyNotice(noNotice, { kind: 'available-silent', version: '1.6.0' });
  expect(offered.message).toBe('Update 1.6.0 is available. Would you like to install it now?');
  const checking = applyNotice(offered, { kind: 'checking', version: '' });
  expect(checking).toEqual({ message: 'Checking for updates...', isShown: true, canInstall: true, canRestart: false });
});
