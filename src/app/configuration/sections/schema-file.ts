/**
 * Which settings a test type has and how they are shown: a file in assets/test-config-schemas, written by
 * tools/config-schemas.ts. Paths join keys by points, list places stand in brackets: `otdrSettings.setup[0].pulse`.
 */
export interface TestConfigSchemaFile {
  /** A JSON schema of one test. */
  schema?: { type: 'object'; properties: { configuration?: ConfigProperty } };
  /** Parts of the configuration that the user may correct. */
  editPaths?: readonly string[];
  /** What the outline of a job's test shows; everything when absent. */
  includePaths?: readonly string[];
  /** Titles of the sections that come first. */
  'x-sectionOrder'?: readonly string[];
  'x-excludeSections'?: readonly string[];
  'x-referenceSection'?: ReferenceSection;
}

/** Values out of the test's results. Their paths have list places between points: `optical.0.loss`. */
export interface ReferenceSection {
  title?: string;
  fields?: readonly { path?: string; title: string; 'x-nullValue'?: string }[];
}

/** The schema of a setting. Its title may end in the unit of the value: "Loss (dB)". */
export interface ConfigProperty {
  type?: string | readonly string[];
  title?: string;
  enum?: readonly unknown[];
  properties?: ConfigProperties;
  items?: ConfigProperty;
  allOf?: readonly ConfigProperty[];
  anyOf?: readonly ConfigProperty[];
  oneOf?: readonly ConfigProperty[];
  then?: ConfigProperty;
  else?: ConfigProperty;

  /** Digits after the point. */
  decimals?: number;
  /** Shown in place of a missing value, else "--". A setting that has it is listed without a value too. */
  'x-nullValue'?: string;
  /** Texts shown in place of values. */
  'x-valueMap'?: Readonly<Record<string, string>>;
  'x-exclude'?: boolean;
  /** Members that the schema does not know are left out. */
  'x-excludeUnlisted'?: boolean;
  'x-readOnly'?: boolean;

  /** The section of a single value. */
  'x-section'?: string;
  /** The members make sections of their own, not one. */
  unwrapToSections?: boolean;
  /** A section for each entry of the list, named by this member of it. */
  'x-splitBy'?: string;
  /** A table with a column for each entry of the list, headed by this member of it. */
  'x-columnBy'?: string;
  /** Of a member of such entries: the section whose table has its row. */
  'x-tableSection'?: string;
  /** The fields of the list's entries are not named after the list. */
  'x-dropParentPrefix'?: boolean;

  /** Where in the result document the value stands, if not here. */
  'x-sourcePath'?: string;
  /** It may be corrected there. */
  'x-editableSource'?: boolean;
}
export type ConfigProperties = Readonly<Record<string, ConfigProperty>>;

/** All settings that may be there: every branch of the schema counts. */
export function propertiesOf(schema: ConfigProperty | undefined): ConfigProperties {
  if (!schema) return {};
  const { allOf = [], anyOf = [], oneOf = [] } = schema;
  const branches = [...allOf, ...anyOf, ...oneOf, ...[schema.then, schema.else].filter((branch) => !!branch)];
  return Object.assign({}, schema.properties, ...branches.map(propertiesOf));
}
