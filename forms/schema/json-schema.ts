import { isRecord } from '#kit/values/is-record';

/** A JSON schema with what forms know beyond the standard. It comes from outside: nothing in it is sure. */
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
  /** Title and more of the list that shows the members known by their pattern. */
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
    /** The control of a text or number: "textarea", "password", "pem" … */
    readonly string?: string;
    /** "select", "checkbox" or "switch". */
    readonly boolean?: string;
    /** On the private key of a certificate: the key of that certificate's property. */
    readonly keyFor?: string;
  };
  /** Members that are shown, in this order. */
  readonly uiShow?: readonly string[];
  readonly uiHide?: readonly string[];
  /** A page about the property. */
  readonly infoUrl?: string;
  /** Whatever templates of the host need. */
  readonly tmpl?: unknown;
  /** Texts by language; those under "def" where it has none. */
  readonly localize?: Readonly<Record<string, UILocalizeInformation>>;
}

export interface UILocalizeInformation {
  readonly title?: string;
  readonly description?: string;
  /** In the order of the schema's `enum`. */
  readonly enum?: readonly string[];
  readonly boolean?: { readonly true: string; readonly false: string };
  readonly oneOfTitle?: string;
  readonly oneOfValues?: readonly string[];
  readonly anyOfTitle?: string;
  readonly anyOfValues?: readonly string[];
}

export type JsonRecord = Readonly<Record<string, unknown>>;

/** A schema may also be `true` or `false`, which say nothing about a field. */
export const schemaOf = (schema: unknown): JsonSchema => (isRecord(schema) ? schema : {});

/** The type of what a property holds; `null` beside it only says that it may be empty. */
export const primaryType = ({ type }: JsonSchema): string | undefined =>
  typeof type === 'string' ? type : type?.find((name) => name !== 'null');

export const isNullable = ({ type }: JsonSchema): boolean => typeof type === 'object' && type.includes('null');
