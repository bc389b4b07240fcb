import { testTypes, type TestType } from '#cdm';

/** The keys of all test types that the screens accept. */
export const VALID_TEST_TYPES = Object.keys(testTypes) as readonly TestType[];

/** The project and nine levels of folders below it. */
export const MAXIMUM_PROJECT_LEVELS = 10;

/** In the page's storage; only the text "false" switches the markers of the trace chart off. */
export const LS_KEY_ABC_MARKERS_ENABLED = 'markerPanel.abcMarkersEnabled';
export const LS_KEY_ALL_MARKERS_VISIBLE = 'markerPanel.allMarkersVisible';

export const PROJECT_DISPLAY_SETTINGS_TOOLTIP = $localize`Display settings apply to the entire project and will be used when generating reports.`;
