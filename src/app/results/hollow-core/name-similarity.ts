/** How much each token of a name counts: the first 1, the last least. One that comes twice counts at its first place. */
export type TokenWeights = ReadonlyMap<string, number>;

/** Everything but letters and digits separates, and the file's ending says nothing. */
export const tokenize = (name: string): string[] =>
  name
    .replace(/\.\w{1,5}$/, '')
    .toLowerCase()
    .split(/[^\p{L}\d]+/u)
    .filter(Boolean);

export function buildWeightMap(tokens: readonly string[]): TokenWeights {
  const weights = new Map<string, number>();
  tokens.forEach((token, place) => {
    if (!weights.has(token)) weights.set(token, (tokens.length - place) / tokens.length);
  });
  return weights;
}

/** From 0 to 1: the weight that both names have in common, of all that either has. */
export function similarity(a: TokenWeights, b: TokenWeights): number {
  if (!a.size && !b.size) return 1;
  let common = 0;
  let all = 0;
  for (const [token, weight] of a) {
    common += Math.min(weight, b.get(token) ?? 0);
    all += weight;
  }
  for (const weight of b.values()) all += weight;
  return common / (all - common);
}
