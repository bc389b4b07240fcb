import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { IDENTIFY, METER_MAKER, pocketDrive, pocketProtocol } from '../../main/instruments/wire-words.ts';
import { simulatedLine, readStoredFile, type StoredFiles } from './simulated-line.ts';
import type { Socket } from './sockets.ts';

interface Meter {
  files?: StoredFiles;
  versions?: { app: string; boot: string; radio: string };
}

/** Simulates a meter. After an upgrade, `drive` is the folder with the files that were copied to its drive. */
export function simulatedMeter({
  files = {},
  versions = { app: 'v03.03.03', boot: 'v01.02', radio: '1.43' },
}: Meter = {}) {
  const state = { versions, drive: '', staysAway: false };
  const answers: Record<string, () => string> = {
    [IDENTIFY]: () => `${METER_MAKER},Pindle,123/04,M-77,${state.versions.app}`,
    [pocketProtocol.info]: () =>
      JSON.stringify({ assetType: 'PINDLE', model: 'Pindle 123', uniqueId: 'M-77', swVersion: state.versions.app }),
    [pocketProtocol.projects]: () => JSON.stringify([...new Set(Object.keys(files).map((path) => path.split('/')[0]))]),
    [pocketProtocol.files]: () => JSON.stringify(Object.keys(files)),
    [pocketProtocol.appVersion]: () => state.versions.app,
    [pocketProtocol.bootVersion]: () => state.versions.boot,
    [pocketProtocol.radioVersion]: () => state.versions.radio,
  };

  let isRestarting = false;
  async function restart(socket: Socket) {
    if (isRestarting) return;
    isRestarting = true;
    await socket.leave();
    await wait(300);
    if (!state.staysAway) await socket.comeBack();
    isRestarting = false;
  }
  async function serveAsDrive(socket: Socket) {
    await socket.leave();
    const drive = await socket.becomeDrive();
    while (!existsSync(join(drive, pocketDrive.leave.file))) {
      if (!existsSync(drive)) return; // the test has ended
      await wait(20);
    }
    state.drive = await socket.leaveDrive();
    await socket.comeBack();
  }

  const restarts: readonly string[] = [
    pocketProtocol.applyDrive,
    pocketProtocol.restart,
    pocketProtocol.restartAfterRadio,
  ];
  const line = simulatedLine((command, socket) => {
    if (command === pocketProtocol.becomeDrive) void serveAsDrive(socket);
    else if (restarts.includes(command)) void restart(socket);
    else return answers[command]?.() ?? readStoredFile(command, files, pocketProtocol.file);
    return undefined;
  });
  return Object.assign(line, { state });
}
