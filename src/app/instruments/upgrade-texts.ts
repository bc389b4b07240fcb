import type { FirmwareStatus } from '#bridge/instrument';

/** Explains the status of an upgrade to the user. Some of the statuses come only from instruments. */
export function upgradeText({ upgradeStatus }: FirmwareStatus, model: string, startUpgrade: string): string {
  const texts: Partial<Record<FirmwareStatus['upgradeStatus'], string>> = {
    none: $localize`No upgrade available.`,
    noUpgrade: $localize`The ${model}:model: is currently idle.`,
    downloading: $localize`Downloading the upgrade file to the ${model}:model:.`,
    downloadingToMobile: $localize`Downloading the upgrade file to Lumatrace.`,
    sendingFile: $localize`Sending the upgrade file to the ${model}:model:. Do not power off or attempt to operate the instrument until the upgrade is complete.`,
    downloadFailed: $localize`The upgrade failed to download. Please check the connection to the Internet and try again.`,
    downloadFailedMobile: $localize`The upgrade file failed to download to Lumatrace. Please check this computer's connection to the Internet and try again.`,
    downloadFailedInstrument: $localize`The upgrade file failed to download to the ${model}:model:. Please check the instrument's connection to the Internet and try again.`,
    noPower: $localize`Connect the ${model}:model: to AC power and press ${startUpgrade}:startUpgrade:.`,
    noStorage: $localize`The ${model}:model: has insufficient storage space to receive the upgrade file. Free storage space on the instrument and press ${startUpgrade}:startUpgrade:.`,
    usbStorageMissing: $localize`Insert a USB drive into the ${model}:model: and press ${startUpgrade}:startUpgrade:.`,
    applying: $localize`The upgrade is being applied.`,
    wrongPackage: $localize`This file holds no firmware for the ${model}:model:.`,
    applyFailed: $localize`The upgrade failed.`,
    applyComplete: $localize`The upgrade was applied successfully.`,
    rebooting: $localize`The instrument is restarting.`,
    shuttingDown: $localize`The instrument will apply the upgrade and shut down.`,
    preparing: $localize`The instrument is preparing to upgrade.`,
    waiting: $localize`The upgrade has stalled. Please contact ORVENNA for support.`,
    badUsb: $localize`Something went wrong with the USB drive. Please try another USB drive.`,
    restartNeeded: $localize`Restart the ${model}:model: to complete the upgrade.`,
    qorRestartNeeded: $localize`Power off the ${model}:model:. With the USB drive inserted, hold the Menu button and press the power button to start the upgrade.`,
  };
  return texts[upgradeStatus] ?? $localize`None`;
}
