import { isLossProfile, testTypes, type TestType } from '#cdm';
import { translate } from './language/translate.ts';

/** The keys of all test types that the screens accept. */
export const VALID_TEST_TYPES = Object.keys(testTypes) as readonly TestType[];

/** A test goes by the name that its instrument gave it; that of loss profiles is ours. */
export const testName = (label: string): string => (isLossProfile(label) ? translate('Loss Profile') : label);
