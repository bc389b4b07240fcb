import assert from 'node:assert/strict';
import { test } from 'node:test';
import { noKeyring, simulatedKeyring } from '#test/simulated-keyring';
import { openSecrets } from './secrets.ts';

test('only the same user can open a secret, also after a restart', async () => {
  const keyring = simulatedKeyring();
  const sealed = (await openSecrets(keyring).seal('tökén')) ?? '';
  assert.ok(!sealed.includes('tökén') && !sealed.includes(Buffer.from('tökén').toString('base64')));
  assert.equal(await openSecrets(keyring).open(sealed), 'tökén');
  assert.equal(await openSecrets(simulatedKeyring()).open(sealed), undefined);
  assert.equal(await openSecrets(keyring).open(`${sealed.slice(0, -4)}AAAA`), undefined);
  assert.equal(await openSecrets(keyring).open('plain'), 'plain');
  assert.equal(await openSecrets(noKeyring).seal('tökén'), undefined);
  assert.equal(await openSecrets(noKeyring).open(sealed), undefined);
});

test('a keyring that was locked is used once it is unlocked', async () => {
  const open = simulatedKeyring();
  let isLocked = true;
  const secrets = openSecrets({ ...open, read: () => (isLocked ? noKeyring : open).read() });
  assert.equal(await secrets.seal('x'), undefined);
  isLocked = false;
  assert.equal(await secrets.open((await secrets.seal('x')) ?? ''), 'x');
});
