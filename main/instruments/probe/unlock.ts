import { createHash } from 'node:crypto';
import type { AssetDetails } from '#bridge/instrument';
import type { Log } from '../../log.ts';
import { localTime } from '../local-time.ts';
import { probeProtocol } from '../wire-words.ts';
import { sharedVersion } from './features.ts';
import type { ProbeRequests } from './requests.ts';

/** Gives access to the analysis profiles of a probe until it is unplugged. */
export async function unlockProfiles({ ask }: ProbeRequests, details: AssetDetails, applicationId: string, log: Log) {
  if (sharedVersion(details, 'securetransport') === undefined) return;
  const timestamp = localTime();
  const challenge = `${details.assetInfo.uniqueId}-${timestamp}-${applicationId}`;
  const challengeCode = createHash('sha256').update(challenge).digest('hex');
  try {
    await ask('POST', probeProtocol.unlock, { version: 1, fwgUuid: applicationId, timestamp, challengeCode });
  } catch (error) {
    log.info('auth error, may be ok:', error); // software 2.2 doesn't answer when it accepts the code
    await ask('GET', probeProtocol.isUnlocked);
  }
}
