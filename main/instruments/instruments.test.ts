import assert from 'node:assert/strict';
import { once } from 'node:events';
import { test } from 'node:test';
import { SHARE_ENV, Worker } from 'node:worker_threads';
import { simulatedBench } from '#test/instruments/simulated-bench';
import { simulatedMeter } from '#test/instruments/simulated-meter';
import { simulatedProbe } from '#test/instruments/simulated-probe';
import { cannotSimulate } from '#test/instruments/sockets';
import { startInstruments } from '#test/instruments/start-instruments';

test(
  'calls go to the instrument attached last, or to the one that is named, and to the previous one when it is gone',
  { skip: cannotSimulate },
  async (t) => {
    const { sockets, instrument, event, plug } = await startInstruments(t);
    assert.equal(await instrument.refreshInfo(), undefined);
    assert.equal(await instrument.supportsFeature('filemgr'), false);
    await assert.rejects(instrument.getProjects(), /No instrument is attached/);

    const bench = simulatedBench({ files: { 'Ring/a.json': { a: 1 } } });
    assert.equal((await plug('0805-B1', bench.instrument)).uniqueId, 'B-2041');
    assert.deepEqual(await event('message'), { type: 'USB Device Connected', message: 'Tarnell Fiber Connected' });
    const probe = simulatedProbe({ jobs: ['Yard'] });
    assert.equal((await plug('2005-P1', probe.instrument)).uniqueId, 'P-310');
    assert.deepEqual(await instrument.getProjects(), ['Yard']);
    assert.deepEqual(await instrument.getProjectFile('Ring', 'a.json', 'B-2041'), { a: 1 });

    probe.before = () => sockets.pull('2005-P1');
    await assert.rejects(instrument.getProjects(), /was unplugged/);
    assert.equal((await event('deviceAttachedStatusMsg'))?.assetInfo.uniqueId, 'B-2041');
    assert.deepEqual(await instrument.getProjects(), ['Ring']);
    assert(
      bench.heard.some((line) => line.startsWith(':SYST:DATE ')),
      'its clock was set',
    );
    await assert.rejects(instrument.sendJobFile({ cdm: [] }, 'P-310'), /The instrument was unplugged/);
    await sockets.pull('0805-B1');
    assert.equal(await event('deviceAttachedStatusMsg'), undefined);
  },
);

test('an instrument gets the time of the zone that the computer has now', { skip: cannotSimulate }, async (t) => {
  const { TZ } = process.env;
  t.after(() => {
    delete process.env['TZ'];
    if (TZ !== undefined) process.env['TZ'] = TZ;
  });
  const { plug, instrument } = await startInstruments(t);
  const bench = simulatedBench();
  await plug('0805-B1', bench.instrument);
  // This thread doesn't notice what another one changes, just as it doesn't notice a change by the operating system.
  await once(new Worker(`process.env.TZ = 'Asia/Tokyo'`, { eval: true, env: SHARE_ENV }), 'exit');
  await instrument.setInstrumentDateTime();
  const minutesInTokyo = Math.floor(Date.now() / 60_000) + 9 * 60;
  const [, hours, minutes] =
    /:TIME "(\d+)","(\d+)"/.exec(bench.heard.findLast((line) => line.includes(':TIME')) ?? '') ?? [];
  const difference = (minutesInTokyo - Number(hours) * 60 - Number(minutes)) % (24 * 60);
  assert(difference <= 1, `${hours}:${minutes}`);
});

test('an instrument that starts slowly is asked again', { skip: cannotSimulate }, async (t) => {
  const { plug } = await startInstruments(t);
  const meter = simulatedMeter();
  let questions = 0;
  meter.before = (line, socket) => {
    if (line !== '*IDN?') return;
    questions++;
    if (questions < 3) socket.say('*IDN?\n'); // the instrument only repeats the question
  };
  assert.equal((await plug('0805-M1', meter.instrument)).uniqueId, 'M-77');
  assert.equal(questions, 3);
});
