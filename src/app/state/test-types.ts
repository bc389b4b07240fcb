import { testTypes, type TestType } from '#cdm';

/** The keys of all test types that the screens accept. */
export const VALID_TEST_TYPES = Object.keys(testTypes) as readonly TestType[];
