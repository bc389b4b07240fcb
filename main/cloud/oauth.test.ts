import assert from 'node:assert/strict';
import { test } from 'node:test';
import { getAuthCodeUrl, getAuthRefreshUrl, getAuthTokenUrl, getNimbrelInstance, nimbrelInstances } from './oauth.ts';

const instances = nimbrelInstances({
  unitedStates: 'https://us.cloud.example',
  europe: '',
  clientId: 'id',
  clientSecret: 'secret',
});
const server = instances[0] ?? assert.fail();

test('addresses have exactly the form that the service expects', () => {
  const redirect = 'redirect_uri=https://us.cloud.example/appmain/oauthx';
  assert.equal(
    getAuthCodeUrl(server, '17'),
    `https://us.cloud.example/oauth/authorize?response_type=code&client_id=id&${redirect}&state=17`,
  );
  const token = 'https://us.cloud.example/oauth/token?grant_type=';
  assert.equal(
    getAuthTokenUrl(server, 'a/b+c='),
    `${token}authorization_code&client_id=id&client_secret=secret&code=a%2Fb%2Bc%3D&${redirect}`,
  );
  assert.equal(
    getAuthRefreshUrl(server, 'a/b'),
    `${token}refresh_token&client_id=id&client_secret=secret&refresh_token=a%2Fb`,
  );
});

test('a server that the user has entered must be on this computer or have an encrypted connection', () => {
  const cases = [
    ['https://us.cloud.example', 'United States', 'https://us.cloud.example'],
    ['https://us.cloud.example/', 'Custom', 'https://us.cloud.example'],
    ['https://own.example:8443/path', 'Custom', 'https://own.example:8443'],
    ['http://localhost:4204', 'Custom', 'http://localhost:4204'],
    ['http://own.example', undefined, undefined],
    ['own.example', undefined, undefined],
    ['', undefined, undefined],
  ] as const;
  for (const [url, name, address] of cases) {
    const found = getNimbrelInstance(instances, url);
    assert.deepEqual([found?.instanceName, found?.instanceUrl], [name, address], url);
  }
  assert.equal(getNimbrelInstance(instances, 'https://own.example', false), undefined);
});
