import { isRecord } from '#kit/values/is-record';

/** A JSON schema with the extensions of forms. It comes from outside, so anything in it may be missing or wrong. */
export interface JsonSchema {
  readonly $ref?: string;
  readonly $defs?: Readonly<Record<string, MaybeSchema>>;
  readonly $id?: string;
  readonly type?: string | readonly string[];
  readonly title?: string;
  readonly description?: string;
  readonly default?: unknown;
  readonly readOnly?: boolean;

  readonly properties?: Readonly<Record<string, MaybeSchema>>;
  readonly required?: readonly string[];
  readonly additionalProperties?: MaybeSchema;
  readonly patternProperties?: Readonly<Record<string, MaybeSchema>>;
  /** Title and other keywords of the list that shows the members from `patternProperties`. */
  readonly 'x-patternPropertiesSchema'?: JsonSchema;

  readonly items?: MaybeSchema | readonly MaybeSchema[];
  readonly prefixItems?: readonly MaybeSchema[];
  readonly additionalItems?: MaybeSchema;
  readonly minItems?: number;
  readonly maxItems?: number;

  readonly enum?: readonly unknown[];
  readonly const?: unknown;
  readonly minimum?: number;
  readonly maximum?: number;
  readonly exclusiveMinimum?: number;
  readonly exclusiveMaximum?: number;
  readonly minLength?: number;
  readonly maxLength?: number;
  readonly pattern?: string;

  readonly allOf?: readonly JsonSchema[];
  readonly anyOf?: readonly JsonSchema[];
  readonly oneOf?: readonly JsonSchema[];
  readonly not?: JsonSchema;
  readonly if?: JsonSchema;
  readonly then?: JsonSchema;
  readonly else?: JsonSchema;

  readonly _ext_?: SchemaExtensions;
}
type MaybeSchema = JsonSchema | boolean;

export interface SchemaExtensions {
  readonly uiControl?: {
    /** The control for a text or number: "textarea", "password", "pem" … */
    readonly string?: string;
    /** The control for a boolean: "select", "checkbox" or "switch". */
    readonly boolean?: string;
    /** In the schema of a private key: the name of the property that holds its certificate. */
    readonly keyFor?: string;
  };
  /** The only members to show, in this order. */
  readonly uiShow?: readonly string[];
  readonly uiHide?: readonly string[];
  /** The address of a page about the property. */
  readonly infoUrl?: string;
  /** Data for templates of the host. Forms don't use it. */
  readonly tmpl?: unknown;
  /** Texts by language. Those under "def" are for all other languages. */
  readonly localize?: Readonly<Record<string, UILocalizeInformation>>;
}

export interface UILocalizeInformation {
  readonly title?: string;
  readonly description?: string;
  /** Names of the values, in the order of the schema's `enum`. */
  readonly enum?: readonly string[];
  readonly boolean?: { readonly true: string; readonly false: string };
  readonly oneOfTitle?: string;
  readonly oneOfValues?: readonly string[];
  readonly anyOfTitle?: string;
  readonly anyOfValues?: readonly string[];
}

export type JsonRecord = Readonly<Record<string, unknown>>;

/** Returns an empty schema for `true` and `false`, which are schemas too but say nothing about a field. */
export const schemaOf = (schema: unknown): JsonSchema => (isRecord(schema) ? schema : {});

/** Returns the type of a value. `null` in a list of types only says that there may be no value. */
export const primaryType = ({ type }: JsonSchema): string | undefined =>
  typeof type === 'string' ? type : type?.find((name) => name !== 'null');

export const isNullable = ({ type }: JsonSchema): boolean => typeof type === 'object' && type.includes('null');
