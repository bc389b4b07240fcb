import { isRecord } from '#kit/values/is-record';

export type Settings = Record<string, unknown>;

interface Property {
  type: 'number' | 'string' | 'boolean';
  default?: unknown;
  required?: true;
}

/** Groups that can only have these properties. The screens store further values outside of the groups. */
const groups: Record<string, Record<string, Property>> = {
  window: {
    height: { type: 'number', default: 800, required: true },
    width: { type: 'number', default: 1200, required: true },
  },
  user: { name: { type: 'string' } },
  company: { name: { type: 'string' } },
  pdf: { landscape: { type: 'boolean', default: false }, twoUp: { type: 'boolean', default: false } },
};

/** Throws an error that says what is wrong. */
export function checkSettings(settings: unknown): asserts settings is Settings {
  const refuse = (reason: string) => {
    throw new TypeError(`Invalid settings: ${reason}`);
  };
  if (!isRecord(settings)) return refuse('not an object');
  for (const [name, properties] of Object.entries(groups)) {
    const group = settings[name];
    if (group === undefined) continue;
    if (!isRecord(group)) return refuse(`${name} must be an object`);
    for (const key of Object.keys(group)) if (!Object.hasOwn(properties, key)) refuse(`${name}.${key} is unknown`);
    for (const [key, { type, required }] of Object.entries(properties)) {
      const isWrong = key in group ? typeof group[key] !== type : required;
      if (isWrong) refuse(`${name}.${key} must be a ${type}`);
    }
  }
}

export function withDefaults(settings: Settings): Settings {
  const filled = { ...settings };
  for (const [name, properties] of Object.entries(groups)) {
    const defaults = Object.entries(properties).filter(([, property]) => 'default' in property);
    filled[name] = {
      ...Object.fromEntries(defaults.map(([key, property]) => [key, property.default])),
      ...(settings[name] as Settings | undefined),
    };
  }
  return filled;
}
