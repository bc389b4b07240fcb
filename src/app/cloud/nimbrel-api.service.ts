import { computed, inject, InjectionToken, signal } from '@angular/core';
import type { CloudAccount, CloudFailure, NimbrelInstance } from '#bridge/cloud';
import { listen, NimbrelBridgeService } from '../state/bridge.ts';
import { GlobalSettingsService } from '../state/global-settings.service.ts';

function nimbrelApi() {
  const cloud = inject(NimbrelBridgeService);
  const { settings, updateAppSettings, getDeveloperMode } = inject(GlobalSettingsService);
  const account = signal<CloudAccount>({ isAuthenticated: false, isKept: true });
  const servers = signal<readonly NimbrelInstance[] | undefined>(undefined);
  listen('nimbrelAccount', (changed) => account.set(changed));
  void cloud.getInstances().then((known) => servers.set(known));

  /** The server that the user has chosen, or the first one. Empty when there is none. */
  const getServerUrl = computed(() => settings().nbUrl || servers()?.[0]?.instanceUrl || '');

  return {
    user: computed(() => account().user),
    isAuthenticated: computed(() => account().isAuthenticated),
    /** False when the user has to log in again after each start of the program. */
    isKept: computed(() => account().isKept),
    servers: computed(() => servers() ?? []),
    getServerUrl,
    /** Tells the user that this copy of the program has no server to log in to. Undefined when it has one. */
    whyMissing: computed(() =>
      servers() && !getServerUrl() && !getDeveloperMode()
        ? $localize`This copy of Lumatrace has no cloud service`
        : undefined,
    ),

    async restoreSessionSilently() {
      account.set(await cloud.restoreSessionSilently());
    },
    /** Lets the user log in, and stores the server if they do. Returns what went wrong; nothing when they cancel. */
    async checkAuthenticate(serverUrl = getServerUrl()): Promise<CloudFailure | undefined> {
      const { failure, ...changed } = await cloud.checkAuthenticate(serverUrl);
      account.set(changed);
      if (changed.isAuthenticated && serverUrl !== settings().nbUrl) await updateAppSettings({ nbUrl: serverUrl });
      return failure;
    },
    async logout() {
      account.set(await cloud.logout());
    },
  };
}
export type NimbrelApiService = ReturnType<typeof nimbrelApi>;
/** The login to the cloud service. */
export const NimbrelApiService = new InjectionToken('NimbrelApiService', { factory: nimbrelApi });
