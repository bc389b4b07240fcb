import { Service } from '@angular/core';
import { statusKind } from '#kit/status/status';

const signs = {
  fail: { statusColor: 'var(--lum-fail)', icon: 'circle-x' },
  none: { statusColor: 'var(--lum-text-2)', icon: 'circle-question-mark' },
  pass: { statusColor: 'var(--lum-pass)', icon: 'circle-check' },
} as const;

/** The colour and icon of a verdict, for drawings. Templates use `<kit-status>` instead. */
@Service()
export class StatusFailPassService {
  /** `undefined` is shown like the verdict "none". */
  statusColorIcon(value: string | undefined) {
    const kind = value === undefined ? 'none' : statusKind(value);
    return signs[kind === 'fail' || kind === 'none' ? kind : 'pass'];
  }
}
