import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { zipSync } from 'fflate';
import { releaseLists } from '../../main/instruments/wire-words.ts';

/** Serves the contents of `files` by their paths. */
export async function serveReleases() {
  const files: Record<string, string | Uint8Array> = {};
  const server = createServer(({ url = '' }, reply) => void reply.writeHead(files[url] ? 200 : 404).end(files[url]));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const list = (value: object) => JSON.stringify({ formatVersion: '1.0', ...value });

  return {
    files,
    releases: { probe: address, holtra: address, pocket: address },
    offerToMeter(version: string, content: Uint8Array, model = '123') {
      const releases = [{ release: version, url: `${address}/meter.zip` }];
      files['/meter.zip'] = content;
      files[releaseLists.pocket] = list({ releasesAllModels: [{ model, releases }] });
    },
    offerToProbe(version: string, content: Uint8Array, model = '^PX-5') {
      const versions = [{ version, url: `${address}/probe.zip` }];
      files['/probe.zip'] = content;
      files[releaseLists.probe] = list({
        models: [
          { model: '(', versions: [] },
          { model, versions },
        ],
      });
    },
    close: () => void server.close(),
  };
}

/** Returns a firmware package for the simulated meter with all three images. `changes` adds or replaces files. */
export function meterPackage(changes: Record<string, string> = {}, manifest: object = {}): Uint8Array {
  const image = (type: string, file: string, version: string) => ({ type, file, version, checksum: `sum of ${file}` });
  const images = [
    image('app', 'app.hex', 'v04.00'),
    image('boot', 'boot.bin', 'v02.00'),
    image('blefirmware', 'ble.zip', 'v1.50'),
  ];
  const entries = {
    'manifest.json': JSON.stringify({ model: '123', images, ...manifest }),
    'app.hex': 'application',
    'boot.bin': 'bootloader',
    'rn4871/ble.zip': 'radio',
    'templates/': '',
    'templates/en/empty.txt': '',
    'templates/en/report.txt': 'template',
    ...changes,
  };
  return zipSync(Object.fromEntries(Object.entries(entries).map(([path, text]) => [path, Buffer.from(text)])));
}
