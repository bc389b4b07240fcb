import type { AssetDetails, InstrumentFeature } from '#bridge/instrument';
import { versionGreaterOrEqualThanVersion } from '../versions.ts';
import { probeProtocol } from '../wire-words.ts';

/** The versions of each feature that this program supports. */
const supportedVersions: Partial<Record<InstrumentFeature, readonly number[]>> = {
  infoVersion: [1],
  datetime: [1],
  filemgr: [2],
  firmware: [1],
  workflow: [2],
  securetransport: [1],
};

export const isParex = ({ assetInfo }: AssetDetails) => Boolean(assetInfo.assetType?.includes(probeProtocol.parex));

/** Returns the highest version of a feature that both the probe and this program support. */
export function sharedVersion(
  { apiSupport = [], infoVersion }: AssetDetails,
  feature: InstrumentFeature,
): number | undefined {
  const features = [...apiSupport, { name: 'infoVersion', versions: [infoVersion] }];
  const probeVersions = features.findLast(({ name }) => name === feature)?.versions ?? [];
  const shared = probeVersions.filter((version) => supportedVersions[feature]?.includes(version));
  return shared.length ? Math.max(...shared) : undefined;
}

/** PAREX probes have these features from this software version on, even if `apiSupport` doesn't list them. */
const minParexVersions: Partial<Record<InstrumentFeature, string>> = {
  firmware: '2.1.0',
  'parex-ParexAnalysisProfileConfig': '2.2.0',
};

export function hasFeature(details: AssetDetails, feature: InstrumentFeature): boolean {
  const minVersion = minParexVersions[feature];
  if (minVersion && isParex(details)) return versionGreaterOrEqualThanVersion(details.assetInfo.swVersion, minVersion);
  return sharedVersion(details, feature) !== undefined;
}
