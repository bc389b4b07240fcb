/** The weight of each token of a name. The first token has 1, and each further one has less. */
export type TokenWeights = ReadonlyMap<string, number>;

/** Splits a name at everything but letters and digits. The file's ending is left out. */
export const tokenize = (name: string): string[] =>
  name
    .replace(/\.\w{1,5}$/, '')
    .toLowerCase()
    .split(/[^\p{L}\d]+/u)
    .filter(Boolean);

export function buildWeightMap(tokens: readonly string[]): TokenWeights {
  const weights = new Map<string, number>();
  tokens.forEach((token, index) => {
    if (!weights.has(token)) weights.set(token, (tokens.length - index) / tokens.length);
  });
  return weights;
}

/** Returns how similar two names are, from 0 to 1: the weight of their common tokens, divided by that of all tokens. */
export function similarity(a: TokenWeights, b: TokenWeights): number {
  if (!a.size && !b.size) return 1;
  let common = 0;
  let total = 0;
  for (const [token, weight] of a) {
    common += Math.min(weight, b.get(token) ?? 0);
    total += weight;
  }
  for (const weight of b.values()) total += weight;
  return common / (total - common);
}
