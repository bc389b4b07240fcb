import { BRIDGE_PATH, CALL, FILES, RECEIVE, type Call, type HostMessage } from '#bridge/messages';
import type { BridgeEvents } from '#bridge/objects';
import { fromFrame, pack, toFrame, unpack } from '#bridge/values';

type Listener = (payload: never) => void;
interface PendingCall {
  resolve: (value: unknown) => void;
  reject: (reason: Error) => void;
}

const page = globalThis as unknown as {
  [CALL]?: (line: string) => void;
  [RECEIVE]?: (line: string) => void;
  [FILES]?: Map<number, readonly File[]>;
};
const pendingCalls = new Map<number, PendingCall>();
const listeners = new Map<string, Set<Listener>>();
/** The last event of each name that came before anyone listened. The first listener gets it. */
const unheardEvents = new Map<string, unknown>();
/** Events that are kept until someone listens: the host sends them only once, perhaps before their screen exists. */
const eventsToKeep = new Set<string>([
  'choose-folder',
  'show-error',
  'dbInitError',
  'deviceAttachedStatusMsg',
  'updateEvent',
] satisfies (keyof BridgeEvents)[]);
/**
 * Resolves when the last message has been handled. The next message waits for it, because a long message must be
 * fetched first and would otherwise be overtaken.
 */
let lastMessage = Promise.resolve();
let lastId = 0;
/** In characters. A longer call is sent as a POST request, which is faster for long texts. */
const MAX_LINE_LENGTH = 1_000_000;

page[RECEIVE] = (line) => {
  const message = unpack(line) as HostMessage;
  lastMessage = lastMessage
    .then(async () => handle('parcel' in message ? await fetchParcel(message.parcel) : message))
    .catch(reportError); // when a listener fails, the next messages must still be handled
};

function handle(message: HostMessage) {
  if ('event' in message) return tellListeners(message.event, message.payload);
  if (!('id' in message)) return;
  const call = pendingCalls.get(message.id);
  pendingCalls.delete(message.id);
  if ('list' in message) void fetchList(message.list).then(call?.resolve, call?.reject);
  else if ('error' in message)
    call?.reject(Object.assign(new Error(message.error.message), { code: message.error.code }));
  else call?.resolve(message.value);
}

function tellListeners(event: string, payload: unknown) {
  const listenersOfEvent = listeners.get(event);
  if (!listenersOfEvent?.size && eventsToKeep.has(event)) unheardEvents.set(event, payload);
  for (const listener of listenersOfEvent ?? []) listener(payload as never);
}

/**
 * Fetches the next frame of a parcel in pieces. Status 206 means that the frame has more pieces, 201 that the parcel
 * has more frames, and 200 that the parcel is complete.
 */
async function fetchFrame(parcel: string): Promise<{ frame: Blob; isLast: boolean }> {
  const pieces: ArrayBuffer[] = [];
  for (;;) {
    const reply = await fetch(BRIDGE_PATH + parcel);
    if (!reply.ok) throw new Error('The answer was lost');
    pieces.push(await reply.arrayBuffer());
    if (reply.status !== 206) return { frame: new Blob(pieces), isLast: reply.status === 200 };
  }
}

async function fetchParcel(parcel: string): Promise<HostMessage> {
  const { frame } = await fetchFrame(parcel);
  return fromFrame(new Uint8Array(await frame.arrayBuffer())) as HostMessage;
}

/** Lists that are being fetched, oldest first. Older lists wait for newer ones, which the user needs first. */
let fetchingLists: readonly Promise<unknown>[] = [];

function fetchList(parcel: string): Promise<unknown[]> {
  const list = fetchSlices(parcel, () => Promise.allSettled(fetchingLists.slice(fetchingLists.indexOf(list) + 1)));
  fetchingLists = [...fetchingLists, list];
  const forget = () => {
    fetchingLists = fetchingLists.filter((other) => other !== list);
  };
  list.then(forget, forget);
  return list;
}

async function fetchSlices(parcel: string, newerLists: () => Promise<unknown>): Promise<unknown[]> {
  const list: unknown[] = [];
  let nextFrame = fetchFrame(parcel);
  for (;;) {
    const { frame, isLast } = await nextFrame;
    await newerLists();
    if (!isLast) nextFrame = fetchFrame(parcel); // the host packs the next frame while this one is unpacked
    const unpacked = new Response(frame.stream().pipeThrough(new DecompressionStream('deflate-raw')));
    for (const item of fromFrame(new Uint8Array(await unpacked.arrayBuffer())) as unknown[]) list.push(item);
    if (isLast) return list;
  }
}

export function callHost(object: string, member: string, args: readonly unknown[]): Promise<unknown> {
  const send = page[CALL];
  if (!send) return Promise.reject(new Error('These screens only work inside Lumatrace'));
  lastId++;
  const id = lastId;
  return new Promise((resolve, reject) => {
    pendingCalls.set(id, { resolve, reject });
    const packed = pack({ id, object, member, args } satisfies Call);
    if (packed.bytes.length || packed.line.length > MAX_LINE_LENGTH)
      fetch(BRIDGE_PATH, { method: 'POST', body: toFrame(packed) as BufferSource }).catch(reject);
    else send(packed.line);
  });
}

/** Calls `listener` for every event of that name, until the returned function is called. */
export function listen<Name extends keyof BridgeEvents>(
  name: Name,
  listener: (payload: BridgeEvents[Name]) => void,
): () => void {
  const listenersOfEvent = listeners.get(name) ?? new Set();
  listeners.set(name, listenersOfEvent.add(listener));
  if (unheardEvents.has(name)) {
    const payload = unheardEvents.get(name) as BridgeEvents[Name];
    unheardEvents.delete(name);
    queueMicrotask(() => listener(payload));
  }
  return function stopListening() {
    listenersOfEvent.delete(listener);
  };
}

/** Returns the paths of files that the user has dropped or chosen. The path of a file made by a script is empty. */
export async function getPathsForFiles(files: readonly File[]): Promise<readonly string[]> {
  page[FILES] ??= new Map();
  const chosen = page[FILES];
  lastId++;
  const id = lastId;
  chosen.set(id, files);
  try {
    return (await callHost('dialogs', 'getChosenPaths', [id])) as string[];
  } finally {
    chosen.delete(id);
  }
}
