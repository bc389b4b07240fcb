/**
 * Which settings a test type has and how they are shown: a file in assets/test-config-schemas, written by
 * tools/config-schemas.ts. Paths have points between keys and indexes in brackets: `otdrSettings.setup[0].pulse`.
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

/** Values from the results of the test. Their paths have indexes between points: `optical.0.loss`. */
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
  /** The text for a missing value, "--" when absent. A setting that has this text is shown even without a value. */
  'x-nullValue'?: string;
  /** Texts shown in place of values. */
  'x-valueMap'?: Readonly<Record<string, string>>;
  'x-exclude'?: boolean;
  /** Leaves out members that the schema doesn't know. */
  'x-excludeUnlisted'?: boolean;
  'x-readOnly'?: boolean;

  /** The title of the section for a single value. */
  'x-section'?: string;
  /** Shows the members in several sections of their own, not in one for the record. */
  unwrapToSections?: boolean;
  /** The name of a member. Each entry of the list gets a section, with that member's value in its title. */
  'x-splitBy'?: string;
  /** The name of a member. The list becomes a table with a column for each entry, headed by that member's value. */
  'x-columnBy'?: string;
  /** For a member of a list with `x-columnBy`: the title of another section, whose table has its row. */
  'x-tableSection'?: string;
  /** For a list: the labels of its values don't begin with the name of the list. */
  'x-dropParentPrefix'?: boolean;

  /** The path of the value in the result document, when it isn't in the configuration. */
  'x-sourcePath'?: string;
  /** The user may correct the value at `x-sourcePath`. */
  'x-editableSource'?: boolean;
}
export type ConfigProperties = Readonly<Record<string, ConfigProperty>>;

/** Returns all settings that a configuration can have: those of every branch of the schema. */
export function propertiesOf(schema: ConfigProperty | undefined): ConfigProperties {
  if (!schema) return {};
  const { allOf = [], anyOf = [], oneOf = [] } = schema;
  const branches = [...allOf, ...anyOf, ...oneOf, ...[schema.then, schema.else].filter((branch) => !!branch)];
  return Object.assign({}, schema.properties, ...branches.map(propertiesOf));
}
