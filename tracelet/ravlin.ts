import type { ParseResult } from './parse-result.ts';
import { readContainer } from './container.ts';

export function rvlnToCdm(bytes: Uint8Array): ParseResult {
  return readContainer(bytes, 'ravlin');
}
