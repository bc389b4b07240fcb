/** Colour of a trace by its place; the ninth starts again. */
export const traceColor = (trace: number) => `var(--lum-trace-${(trace % 8) + 1})`;
