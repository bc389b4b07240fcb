import { TestBed } from '@angular/core/testing';
import type { Api } from '#bridge/api';
import { ApiBridgeService } from '../state/bridge.ts';
import { AssetImageService } from './asset-image.service.ts';

it('asks the host once for a picture that several views want', async () => {
  const asked: string[] = [];
  const api: Partial<Api> = {
    getAssetImageBase64: async (path) => {
      asked.push(path);
      return `data:${path}`;
    },
  };
  TestBed.configureTestingModule({ providers: [{ provide: ApiBridgeService, useValue: api }] });
  const images = TestBed.inject(AssetImageService);

  const both = [images.getAssetImageBase64('a.png'), images.getAssetImageBase64('a.png')];
  expect(images.getCacheSize()).toEqual({ cached: 0, pending: 1 });
  expect(await Promise.all(both)).toEqual(['data:a.png', 'data:a.png']);
  await images.getAssetImageBase64('a.png');
  expect(asked).toEqual(['a.png']);

  images.clearCache('a.png');
  await images.getAssetImageBase64('a.png');
  expect(asked.length).toBe(2);
});
