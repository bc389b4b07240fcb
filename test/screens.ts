import '../main/v8-flags.ts';
import { configure } from '@testing-library/dom';
import { vi } from 'vitest';

// Other programs may keep the machine busy. No test takes longer than it has to: each goes on as soon as it can.
configure({ asyncUtilTimeout: 60_000 });
vi.setConfig({ testTimeout: 120_000, hookTimeout: 120_000 });

/** Angular warns because no element has a size here, and because some tests replace all entries of a list. */
const needlessWarnings = /cdkFocusInitial|NG0956/;
const { warn } = console;
console.warn = (...parts: unknown[]) => {
  if (!needlessWarnings.test(String(parts[0]))) warn(...parts);
};

/** Never reports a size. Tests that need one replace it. */
class ResizeObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}
Object.assign(globalThis, { ResizeObserver });
