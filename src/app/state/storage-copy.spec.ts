import { keepStorage, OPENING_RESULTS } from './storage-copy.ts';

it('gives a browser that forgets everything its storage back, without the results that were being opened', async () => {
  let copy: unknown = {};
  const api = {
    getUserSetting: async () => copy as never,
    setUserSetting: async (_: string, value: unknown) => {
      copy = value;
    },
  };
  localStorage.clear();
  await keepStorage(api);
  localStorage.setItem('themeSelected', 'dark-theme');
  localStorage.setItem(OPENING_RESULTS, '["F07"]');
  dispatchEvent(new Event('beforeunload'));
  localStorage.clear();
  await keepStorage(api);
  expect({ ...localStorage }).toEqual({ themeSelected: 'dark-theme' });
  localStorage.clear();
});
