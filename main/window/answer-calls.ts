import type { BridgeObjects } from '#bridge/objects';

/** The host objects that the page can call. An object that takes time to open may be a promise. */
export type Handlers = { [Name in keyof BridgeObjects]?: BridgeObjects[Name] | Promise<BridgeObjects[Name]> };

export type AnswerCall = (object: string, member: string, args: readonly unknown[]) => Promise<unknown>;

/** Names come from the page, so only own properties can be called, and nothing that JavaScript adds to every object. */
export function answerCalls(handlers: object): AnswerCall {
  return async function answerCall(object, member, args) {
    const handler = ownProperty(await ownProperty(handlers, object), member);
    if (typeof handler === 'function') return handler(...args);
    throw Object.assign(new Error(`${object} has no ${member}`), { code: 'NOT_AVAILABLE' });
  };
}

const ownProperty = (holder: unknown, name: string): unknown =>
  typeof holder === 'object' && holder !== null && Object.hasOwn(holder, name)
    ? (holder as Record<string, unknown>)[name]
    : undefined;
