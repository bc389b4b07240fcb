import type { Capability, HostWithProjects } from '../host.ts';
import type { openReports } from '../reports/open-reports.ts';
import { startAutomationServer } from './server.ts';

/** Starts the automation interface, but not in a packaged program. */
export function openAutomation(
  host: HostWithProjects & Pick<ReturnType<typeof openReports>, 'reports'>,
): Capability & { port: Promise<number | undefined> } {
  const { build, log, window } = host;
  const server = build.packaged
    ? undefined
    : Promise.all([host.projects, host.reports]).then(([projects, reports]) =>
        startAutomationServer({ projects, reports, push: window.push, log }, host.port),
      );
  const port = Promise.resolve(server).then(
    (started) => started?.port,
    (error) => void log.error('[Automation] The server could not be started:', error),
  );
  return {
    port,
    closing: [{ name: 'the automation interface', close: async () => (await server?.catch(() => undefined))?.close() }],
  };
}
