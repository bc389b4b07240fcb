import type { Capability, HostWithProjects } from '../host.ts';
import { startAutomationServer } from './server.ts';

/** The automation interface; a packaged program has none. */
export function openAutomation(host: HostWithProjects): Capability & { port: Promise<number | undefined> } {
  const { build, log, window, projects } = host;
  const server = build.packaged
    ? undefined
    : projects.then((opened) => startAutomationServer({ projects: opened, push: window.push, log }, host.port));
  const port = Promise.resolve(server).then(
    (started) => started?.port,
    (error) => void log.error('[Automation] The server could not be started:', error),
  );
  return {
    port,
    closing: [{ name: 'the automation interface', close: async () => (await server?.catch(() => undefined))?.close() }],
  };
}
