import { traceToken } from '#charts/picture';

/** Colour of a trace by its place. */
export const traceColor = (trace: number) => `var(--lum-${traceToken(trace)})`;
