import type { BridgeObjects } from '#bridge/objects';

type Served<Members> = Partial<Members> | Promise<Partial<Members>>;
/** The objects that the host offers; one that is still being opened may be a promise. */
export type Handlers = { [Name in keyof BridgeObjects]?: Served<BridgeObjects[Name]> };

export type AnswerCall = (object: string, member: string, args: readonly unknown[]) => Promise<unknown>;

/** Only an own function of an own object can be called: the names come from the page. */
export function answerCalls(handlers: Handlers): AnswerCall {
  return async (object, member, args) => {
    const members = own(await own(handlers, object), member);
    if (typeof members === 'function') return members(...args);
    throw Object.assign(new Error('Not available yet'), { code: 'NOT_AVAILABLE' });
  };
}

const own = (holder: unknown, name: string): unknown =>
  typeof holder === 'object' && holder !== null && Object.hasOwn(holder, name)
    ? (holder as Record<string, unknown>)[name]
    : undefined;
