import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { directPort } from '#test/instruments/direct-port';
import { simulatedLine, type SimulatedLine } from '#test/instruments/simulated-line';
import { silentHost } from '#test/silent-host';
import type { SerialPort } from '../serial-port.ts';
import { openScpiLine, type ScpiLine } from './scpi-line.ts';

let instrument: SimulatedLine;
let port: SerialPort;
let line: ScpiLine;
beforeEach(async () => {
  instrument = simulatedLine((command) => (command === '*IDN?' ? 'Maker,Model' : command.replace('?', '')));
  port = directPort(instrument.instrument);
  line = await openScpiLine(port, silentHost.log);
});

/** Waits until everything has run that doesn't wait for a timer. */
const settle = () => new Promise((resolve) => setImmediate(resolve));

test('an answer that comes after its limit is not taken for the next one', async (t) => {
  let letGo = () => {};
  instrument.before = async (command) => {
    if (command !== 'A?') return;
    await new Promise<void>((resolve) => {
      letGo = resolve;
    });
  };
  t.mock.timers.enable({ apis: ['setTimeout'] });
  const late = assert.rejects(line.ask('A?'), { name: 'TimeoutError' });
  await settle();
  t.mock.timers.tick(5000);
  await late;

  const next = line.ask('B?');
  await settle();
  letGo();
  assert.equal(await next, 'B');

  // After a longer silence, the answers to several `*IDN?` arrive together.
  const slow = line.ask('A?').catch(() => {});
  await settle();
  t.mock.timers.tick(5000);
  await slow;
  const alsoLate = assert.rejects(line.ask('B?'), { name: 'TimeoutError' });
  await settle();
  t.mock.timers.tick(5000);
  await alsoLate;
  const answers = Promise.all([line.ask('C?'), line.ask('D?')]);
  await settle();
  letGo();
  assert.deepEqual(await answers, ['C', 'D']);
});

test('a long answer may take its time while pieces come, but not without end', async (t) => {
  let say = (_: Buffer) => {};
  const slow = directPort((socket) => {
    say = socket.say;
    return function hear(piece) {
      if (piece.toString() === '*IDN?\n') void socket.say('Maker,Model\r\n');
    };
  });
  const slowLine = await openScpiLine(slow, silentHost.log);
  t.mock.timers.enable({ apis: ['setTimeout', 'Date'] });
  async function sayNext(byte: number) {
    await settle();
    t.mock.timers.tick(4000);
    say(Buffer.from([byte]));
  }
  const answer = slowLine.ask('READ?');
  for (const byte of Buffer.from('abcdé\n')) await sayNext(byte);
  assert.equal(await answer, 'abcdé');

  const endless = assert.rejects(slowLine.ask('READ?'), { name: 'TimeoutError' });
  for (let minutes = 0; minutes < 16; minutes++) for (let byte = 0; byte < 15; byte++) await sayNext(byte + 48);
  await endless;
});

test('questions of several callers go out one after the other, and fail when the cable is pulled', async () => {
  assert.deepEqual(await Promise.all(['A?', 'B?', 'C?'].map((command) => line.ask(command))), ['A', 'B', 'C']);
  instrument.before = () => port.close();
  const waiting = [line.ask('A?'), line.ask('B?')];
  for (const answer of waiting) await assert.rejects(answer);
});
