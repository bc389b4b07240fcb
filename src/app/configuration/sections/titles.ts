import { camelToTitleCase } from '#kit/text/key-titles';

export interface Title {
  readonly label: string;
  readonly units?: string;
}

/** Splits a title such as "Loss (dB)" into label and unit. Parentheses after a backslash belong to the label. */
export function readTitle(title: string): Title {
  const [, label = title, units] = /^(.*?)(?<!\\)\(([^)]+)(?<!\\)\)\s*$/.exec(title) ?? [];
  return { label: label.replace(/\\([()])/g, '$1').trim(), units };
}

const unitsInKeys = { dBkm: 'dB/km', dBm: 'dBm', dB: 'dB', Nm: 'nm', Sec: 's', Km: 'km' };

/** Returns the title of a setting that no schema knows: "connectorLossdB" is "Connector Loss" in dB. */
export function titleOfKey(key: string): Title {
  const [ending, units] = Object.entries(unitsInKeys).find(([unit]) => key.endsWith(unit)) ?? ['', undefined];
  return { label: camelToTitleCase(key.slice(0, key.length - ending.length)).trim(), units };
}
