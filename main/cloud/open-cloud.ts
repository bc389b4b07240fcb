import type { Nimbrel } from '#bridge/cloud';
import type { Capability, HostWithProjects } from '../host.ts';
import { cloudAccount } from './account.ts';
import { requestSender } from './send-request.ts';
import { importFiles } from './import-files.ts';
import { cloudJobs } from './jobs.ts';
import { askForCode } from './login.ts';
import { nimbrelInstances } from './oauth.ts';
import { cloudRequests } from './requests.ts';
import { CloudSession } from './session.ts';
import { storedSession } from './stored-session.ts';

type CloudHost = Pick<HostWithProjects, 'build' | 'log' | 'secrets' | 'projects'> & {
  window: Pick<HostWithProjects['window'], 'openPopup' | 'bringPopupToFront' | 'clearCookies' | 'push'>;
};

/** Gives the screens the jobs and result files of the cloud service. Tokens and files never reach the page. */
export function openCloud({ build, log, secrets, projects, window }: CloudHost, maxSilenceMs = 60_000) {
  const closing = new AbortController();
  const sendRequest = requestSender(log, maxSilenceMs, closing.signal);
  const instances = nimbrelInstances(build.cloud);
  const stored = storedSession(projects, secrets, log);
  const session = new CloudSession({
    sendRequest,
    instances,
    stored,
    askForCode: (server) => askForCode(window, log, server),
  });
  const requests = cloudRequests(sendRequest, session);
  const { getUser, members } = cloudAccount(session, requests, window);
  const options = { ...requests, forWork: () => session.forWork(), getUser };

  const nimbrel: Nimbrel = {
    getInstances: async () =>
      instances.flatMap(({ instanceName, instanceUrl }) => (instanceUrl ? { instanceName, instanceUrl } : [])),
    ...members,
    ...cloudJobs(options),
    importFiles: importFiles({
      ...options,
      projects,
      reportStatus: (status) => window.push('nimbrelFileStatus', status),
    }),
  };
  const close = () => {
    closing.abort();
    return stored.settled();
  };
  return { handlers: { nimbrel }, closing: [{ name: 'the cloud service', close }] } satisfies Capability;
}
