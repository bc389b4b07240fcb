/** Ways of working with large projects that can be switched off by hand, to find out which one causes trouble. */
const defaults = { useOptimizedDedup: true, useVirtualization: true, useProjectCache: true };

/** The page's storage decides where it has the key: on exactly for "true". */
export function isSwitchedOn(name: keyof typeof defaults): boolean {
  const stored = localStorage.getItem(name);
  return stored === null ? defaults[name] : stored === 'true';
}
