import type { CommandId } from './command-table.ts';

/**
 * Commands whose feature is still to come: they stand in their place, disabled. Who builds the feature
 * takes its entry out; the compiler then asks for the command's action in `frame/command-actions.ts`.
 */
export const comingCommands = ['report-item'] as const satisfies readonly CommandId[];

export type ReadyCommandId = Exclude<CommandId, (typeof comingCommands)[number]>;

export const isReady = (id: CommandId): id is ReadyCommandId => !comingCommands.some((coming) => coming === id);
