import { Service } from '@angular/core';
import { statusKind } from '#kit/status/status';

const signs = {
  fail: { statusColor: 'var(--lum-fail)', icon: 'circle-x' },
  none: { statusColor: 'var(--lum-text-2)', icon: 'circle-question-mark' },
  pass: { statusColor: 'var(--lum-pass)', icon: 'circle-check' },
} as const;

/** Colour and icon of a verdict, for drawings; pages write `<kit-status>`. */
@Service()
export class StatusFailPassService {
  /** A result without a verdict counts as one that has none. */
  statusColorIcon(value: string | undefined) {
    const kind = value === undefined ? 'none' : statusKind(value);
    return signs[kind === 'fail' || kind === 'none' ? kind : 'pass'];
  }
}
