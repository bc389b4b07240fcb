import { Service, signal } from '@angular/core';
import { markerKeys, type MarkerKey } from '#readings/trace/trace';

/** Keys in the page's storage. Only the text "false" switches a setting off. */
export const LS_KEY_ABC_MARKERS_ENABLED = 'markerPanel.abcMarkersEnabled';
export const LS_KEY_ALL_MARKERS_VISIBLE = 'markerPanel.allMarkersVisible';

/** The user's settings for the markers of the trace chart. They are the same for every result. */
@Service()
export class MarkerSettingsService {
  private readonly lockedKeys = signal<ReadonlySet<MarkerKey>>(new Set());
  private readonly abc = signal(isStoredAsOn(LS_KEY_ABC_MARKERS_ENABLED));
  private readonly visible = signal(isStoredAsOn(LS_KEY_ALL_MARKERS_VISIBLE));

  readonly locked = this.lockedKeys.asReadonly();
  readonly abcEnabled = this.abc.asReadonly();
  readonly allVisible = this.visible.asReadonly();
  /** Whether the user has closed the hint beside a selected marker. It stays closed until the program ends. */
  readonly hintDismissed = signal(false);

  toggleLock(key: MarkerKey, all = false) {
    const keysToChange = all ? markerKeys : [key];
    const isLocking = !this.locked().has(key);
    this.lockedKeys.update((locked) => {
      const changed = new Set(locked);
      for (const keyToChange of keysToChange) {
        if (isLocking) changed.add(keyToChange);
        else changed.delete(keyToChange);
      }
      return changed;
    });
  }

  setAbcEnabled(enabled: boolean) {
    this.abc.set(enabled);
    store(LS_KEY_ABC_MARKERS_ENABLED, enabled);
  }

  setAllVisible(visible: boolean) {
    this.visible.set(visible);
    store(LS_KEY_ALL_MARKERS_VISIBLE, visible);
  }
}

function isStoredAsOn(key: string): boolean {
  try {
    return localStorage.getItem(key) !== 'false';
  } catch {
    return true; // the storage can't be read: the default applies
  }
}

function store(key: string, on: boolean) {
  try {
    localStorage.setItem(key, String(on));
  } catch {
    // the setting applies until the program ends
  }
}
