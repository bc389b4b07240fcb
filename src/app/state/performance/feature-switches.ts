/** Optimisations for large projects. Each can be switched off by hand, to find out which one causes a problem. */
const defaults = { useOptimizedDedup: true, useVirtualization: true, useProjectCache: true };

/** A text in the page's storage takes precedence over the default: "true" is on, everything else is off. */
export function isSwitchedOn(name: keyof typeof defaults): boolean {
  const stored = localStorage.getItem(name);
  return stored === null ? defaults[name] : stored === 'true';
}
