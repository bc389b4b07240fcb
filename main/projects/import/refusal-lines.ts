import type { Preparation } from './prepare-result.ts';

/** What the log keeps of a file that was refused for its content. */
export function refusalLines(name: string, refused: Extract<Preparation, { ok: false }>): string[] {
  if (refused.reason !== 'schema') return [`[import] ${name}: ${refused.detail ?? refused.message}`];
  return [
    `[cdmSchema] ${name}: ${refused.errors.length} validation error(s):`,
    ...refused.errors.map(({ property, message, instance }, at) => {
      return `${at + 1}. ${property} ${message}: ${JSON.stringify(instance)?.slice(0, 120)}`;
    }),
  ];
}
