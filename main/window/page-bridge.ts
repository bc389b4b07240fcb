import { BRIDGE_PATH, CALL, RECEIVE, type Call, type HostMessage } from '#bridge/messages';
import type { Push } from '#bridge/objects';
import { fromFrame, pack, toFrame, unpack } from '#bridge/values';
import type { Protocol } from 'devtools-protocol';
import type { AnswerCall } from './answer-calls.ts';
import type { DevTools } from './devtools.ts';
import { LARGE, Parcels, isLongList, slices, type Piece } from './parcels.ts';

type Context = Protocol.Runtime.ExecutionContextDescription;

/** The host's end of the bridge to one page. Only scripts of our own origin in its main frame can call. */
export class PageBridge {
  readonly push: Push = (event, payload) => this.tell({ event, payload });
  /** The script world of our page, while it is there. */
  context: number | undefined;
  private readonly parcels = new Parcels();
  /** Told before the page first called; it has its listeners by then. */
  private early: HostMessage[] | undefined = [];
  private readonly devtools: DevTools;
  private readonly session: string;
  private readonly answer: AnswerCall;

  constructor(devtools: DevTools, session: string, mainFrame: string, origins: readonly string[], answer: AnswerCall) {
    this.devtools = devtools;
    this.session = session;
    this.answer = answer;
    const isOurs = ({ origin, auxData }: Context) =>
      origins.includes(origin) && auxData?.['isDefault'] === true && auxData['frameId'] === mainFrame;

    devtools.on('Runtime.executionContextCreated', ({ context }, from) => {
      if (from !== session || !isOurs(context)) return;
      this.parcels.clear();
      this.context = context.id;
    });
    devtools.on('Runtime.executionContextDestroyed', ({ executionContextId }, from) => {
      if (from === session && executionContextId === this.context) this.context = undefined;
    });
    devtools.on('Runtime.bindingCalled', ({ name, payload, executionContextId }, from) => {
      if (from === session && name === CALL && executionContextId === this.context) void this.receive(unpack(payload));
    });
    devtools.tell('Runtime.enable', undefined, session);
    devtools.tell('Runtime.addBinding', { name: CALL }, session);
  }

  /** A request of the page for an address of the bridge: a call too large for a message, or the next piece of a parcel. */
  serve(path: string, body: Uint8Array | undefined): Piece | undefined {
    if (!body) return this.parcels.take(path.slice(BRIDGE_PATH.length));
    void this.receive(fromFrame(body));
    return { status: 200, body: new Uint8Array() };
  }

  private async receive(message: unknown) {
    const { id, object, member, args } = message as Call;
    for (const kept of this.early?.splice(0) ?? []) this.tell(kept, true);
    this.early = undefined;
    const asking = this.context;
    const reply = (message: HostMessage) => asking === this.context && this.tell(message);
    try {
      const value = await this.answer(object, member, args);
      reply(isLongList(value) ? { id, list: this.parcels.leave(slices(value)) } : { id, value });
    } catch (error) {
      const { message, code } = error instanceof Error ? (error as NodeJS.ErrnoException) : { message: String(error) };
      reply({ id, error: { message, code } });
    }
  }

  private tell(message: HostMessage, now = false) {
    if (this.early && !now) return void this.early.push(message);
    if (this.context === undefined) return;
    let packed = pack(message);
    if (packed.bytes.length || packed.line.length > LARGE)
      packed = pack({ parcel: this.parcels.leave([{ data: toFrame(packed), last: true }]) } satisfies HostMessage);
    this.devtools.tell(
      'Runtime.callFunctionOn',
      {
        functionDeclaration: `(line) => globalThis.${RECEIVE}?.(line)`,
        executionContextId: this.context,
        arguments: [{ value: packed.line }],
      },
      this.session,
    );
  }
}
