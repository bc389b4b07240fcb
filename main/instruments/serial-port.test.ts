import assert from 'node:assert/strict';
import childProcess from 'node:child_process';
import { once } from 'node:events';
import { test } from 'node:test';
import { simulatedBench } from '#test/instruments/simulated-bench';
import { cannotSimulate, Sockets } from '#test/instruments/sockets';
import { simulatedUsb } from './simulated-usb.ts';
import { openSerialPort } from './serial-port.ts';
import { computerUsb } from './usb.ts';

test(
  'a port passes on what the instrument sends, and ends when its cable is pulled',
  { skip: cannotSimulate },
  async (t) => {
    const sockets = await Sockets.open();
    t.after(() => sockets.close());
    await sockets.plug('0805-B1', simulatedBench().instrument);
    const [found] = await simulatedUsb(sockets.folder).ports();
    assert(found);
    assert.deepEqual([found.productId, found.serialNumber], [0x0805, 'B1']);

    const port = await openSerialPort(found.path, true);
    const answer = new Promise<string>((resolve) => port.listen((piece) => resolve(piece.toString())));
    await port.write('*IDN?\n');
    assert.match(await answer, /^Tarnell,.*\n$/);
    const gone = once(port.gone, 'abort');
    const writing = async () => {
      for (;;) await port.write('*IDN?\n');
    };
    const written = assert.rejects(writing(), { message: 'The instrument was unplugged' });
    await sockets.pull('0805-B1');
    await Promise.all([gone, written]);
  },
);

test('while nothing new is plugged in, looking for instruments starts no process', async (t) => {
  const { mock } = t.mock.method(childProcess, 'spawn');
  const usb = computerUsb('0000');
  const look = () => usb.ports().catch(() => {}); // fails without udev
  for (let count = 0; count < 3; count++) await look();
  const started = mock.callCount();
  await look();
  assert.equal(mock.callCount(), started);
});
