/** The kind of trace in which events are looked for. */
export const DetectionProfile = {
  SMF_STD: 'SMF standard',
  SMF_BIDIR: 'SMF bidir loss profile',
  HCF_UNIDIR: 'HCF unidirectional',
  HCF_BIDIR: 'HCF bidir loss profile',
} as const;
export type DetectionProfile = (typeof DetectionProfile)[keyof typeof DetectionProfile];

export interface ProfileParameters {
  /** Events that lose less are dropped, dB. */
  readonly splice_th_db: number;
  /** How far the signal has to be above the noise, dB. */
  readonly min_snr: number;
  readonly min_fiber_attenuation: number; // dB/km
  readonly max_fiber_attenuation: number; // dB/km
  readonly optical_noise: number; // dB
  /**
   * Changes of the level within a certain band count as plain fibre. The band is this many times as wide as the main
   * peak in the histogram of the changes.
   */
  readonly hist_expand: number;
  /** On both sides, the band is widened by this many times the noise of the receiver. */
  readonly rms_sigma: number;
  readonly min_mean_filter_length: number; // m
  readonly max_mean_filter_length: number; // m
}

const commonParameters = {
  splice_th_db: 0.03,
  min_snr: 7.5,
  min_fiber_attenuation: 0.1,
  max_fiber_attenuation: 0.5,
  optical_noise: 0.08,
  hist_expand: 3.5,
  rms_sigma: 4,
  min_mean_filter_length: 0.5,
  max_mean_filter_length: 1000,
};
const hollowCoreParameters = { min_fiber_attenuation: 0.05 };

export const PROFILE_PRESETS: Readonly<Record<DetectionProfile, ProfileParameters>> = {
  'SMF standard': { ...commonParameters, splice_th_db: 0.05 },
  'SMF bidir loss profile': { ...commonParameters, min_snr: 6.5 },
  'HCF unidirectional': {
    ...commonParameters,
    ...hollowCoreParameters,
    splice_th_db: 0.35,
    max_fiber_attenuation: 1,
    optical_noise: 0.5,
    hist_expand: 5,
    rms_sigma: 5,
  },
  'HCF bidir loss profile': { ...commonParameters, ...hollowCoreParameters, min_snr: 7, rms_sigma: 4.5 },
};

export type ThresholdMethod = 'histogram' | 'hampel' | 'sliding_pipe';

export interface DetectionParams extends ProfileParameters {
  readonly profile: DetectionProfile;
  readonly thresholdMethod: ThresholdMethod;
}

export const getProfileParameters = (profile: DetectionProfile): ProfileParameters => PROFILE_PRESETS[profile];
export const getProfileName = (profile: DetectionProfile): string => profile;
export const createDetectionParams = (
  profile: DetectionProfile,
  overrides?: Partial<DetectionParams>,
): DetectionParams => ({ profile, ...PROFILE_PRESETS[profile], thresholdMethod: 'histogram', ...overrides });

/** Throws an error that names the first value out of its range. */
export function validateDetectionParams(params: DetectionParams): void {
  const { min_fiber_attenuation: lowest, max_fiber_attenuation: highest } = params;
  const { min_mean_filter_length: shortest, max_mean_filter_length: longest } = params;
  const outside = (name: keyof ProfileParameters, from: number, to: number, range: string) => ({
    broken: params[name] < from || params[name] > to,
    message: `${name}: ${params[name]} (must be ${range})`,
  });
  const rules = [
    outside('splice_th_db', 0, 1, '0-1.0 dB'),
    outside('min_snr', 0, 30, '0-30 dB'),
    { broken: lowest < 0 || lowest > highest, message: `fiber attenuation range: ${lowest} - ${highest}` },
    outside('optical_noise', 0, 2, '0-2.0 dB'),
    { broken: shortest <= 0 || shortest > longest, message: `filter length range: ${shortest} - ${longest}` },
    outside('hist_expand', 1, 10, '1.0-10.0'),
    outside('rms_sigma', 1, 10, '1.0-10.0'),
  ];
  const broken = rules.find((rule) => rule.broken);
  if (broken) throw new RangeError(`Invalid ${broken.message}`);
}

/** The values that a caller can set for one detection. Those that are missing come from the profile. */
export interface HcfDetectorParams {
  readonly minSnrForLogDetection: number;
  readonly minFiberAttenuation: number;
  readonly maxFiberAttenuation: number;
  readonly rmsSigma: number;
  readonly histExpand: number;
  readonly thresholdMethod: ThresholdMethod;
  /** The trace is first smoothed over this many pulse widths. */
  readonly preFilterPw: number;
}

export function detectorParams(profile: DetectionProfile, given: Partial<HcfDetectorParams>): HcfDetectorParams {
  const preset = getProfileParameters(profile);
  return {
    minSnrForLogDetection: given.minSnrForLogDetection ?? preset.min_snr,
    minFiberAttenuation: given.minFiberAttenuation ?? preset.min_fiber_attenuation,
    maxFiberAttenuation: given.maxFiberAttenuation ?? preset.max_fiber_attenuation,
    rmsSigma: given.rmsSigma ?? preset.rms_sigma,
    histExpand: given.histExpand ?? preset.hist_expand,
    thresholdMethod: given.thresholdMethod ?? 'histogram',
    preFilterPw: given.preFilterPw ?? 0,
  };
}
