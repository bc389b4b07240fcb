import { isLossProfile, testTypes, type TestType } from '#cdm';
import { translate } from './language/translate.ts';

/** The keys of all test types that the screens accept. */
export const VALID_TEST_TYPES = Object.keys(testTypes) as readonly TestType[];

/** Returns the name of a test. It is the label from the instrument, but loss profiles have a name of our own. */
export const testName = (label: string): string => (isLossProfile(label) ? translate('Loss Profile') : label);
