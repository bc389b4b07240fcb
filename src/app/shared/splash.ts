import type { Api } from '#bridge/api';

/** Puts the version on the splash picture, which stands there until the application does. */
export async function showSplashVersion(api: Pick<Api, 'getAppVersion'>) {
  const version = await api.getAppVersion();
  const text = document.getElementById('version');
  if (text) text.textContent = `Version ${version}`;
}
