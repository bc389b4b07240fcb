import type { BridgeEvents } from '#bridge/objects';

/** The state of the notice. A button that it shows stays until the user closes the notice, even if messages follow. */
export interface UpdateNotice {
  message: string;
  isShown: boolean;
  canInstall: boolean;
  canRestart: boolean;
}

export const noNotice: UpdateNotice = { message: '', isShown: false, canInstall: false, canRestart: false };

export function applyNotice(notice: UpdateNotice, { kind, version }: BridgeEvents['updateEvent']): UpdateNotice {
  switch (kind) {
    case 'available':
      return {
        ...notice,
        isShown: true,
        message: $localize`A new update ${version}:version: is available. Downloading now...`,
      };
    case 'available-silent':
      return {
        ...notice,
        isShown: true,
        canInstall: true,
        message: $localize`Update ${version}:version: is available. Would you like to install it now?`,
      };
    case 'downloaded':
      return {
        ...notice,
        isShown: true,
        canRestart: true,
        message: $localize`Update ${version}:version: downloaded. It will be installed on restart. Restart now?`,
      };
    case 'not-available':
      return { ...notice, isShown: true, message: $localize`You're on the latest version.` };
    case 'checking':
      return { ...notice, isShown: true, message: $localize`Checking for updates...` };
    default:
      return notice;
  }
}
