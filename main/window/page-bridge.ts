import { BRIDGE_PATH, CALL, RECEIVE, type Call, type HostMessage } from '#bridge/messages';
import type { Push } from '#bridge/objects';
import { fromFrame, pack, toFrame, unpack } from '#bridge/values';
import type { Protocol } from 'devtools-protocol';
import type { AnswerCall } from './answer-calls.ts';
import type { DevTools } from './devtools.ts';
import { MAX_MESSAGE_LENGTH, Parcels, isLongList, slices, type Piece } from './parcels.ts';

type Context = Protocol.Runtime.ExecutionContextDescription;
export interface OurPage {
  session: string;
  mainFrame: string;
  origin: string;
}

/** The host's end of the bridge to our page. Only scripts of our own origin in its main frame can call the host. */
export class PageBridge {
  readonly push: Push = (event, payload) => this.send({ event, payload });
  /** Where the browser runs the scripts of our page. Absent while there is no page. */
  context: number | undefined;
  onNewPage = () => {};
  private session = '';
  private readonly parcels = new Parcels();
  /** Events that wait for the first call of the page, because it has no listeners before. Absent after that call. */
  private eventsToSend: HostMessage[] | undefined = [];
  private readonly devtools: DevTools;
  private answer: AnswerCall = async () => {};

  constructor(devtools: DevTools) {
    this.devtools = devtools;
  }

  connect({ session, mainFrame, origin }: OurPage, answer: AnswerCall) {
    this.session = session;
    this.answer = answer;
    const isOurs = (context: Context) =>
      context.origin === origin && context.auxData?.['isDefault'] === true && context.auxData['frameId'] === mainFrame;

    this.devtools.on('Runtime.executionContextCreated', ({ context }, from) => {
      if (from !== session || !isOurs(context)) return;
      this.parcels.clear();
      this.context = context.id;
      this.onNewPage();
    });
    this.devtools.on('Runtime.executionContextDestroyed', ({ executionContextId }, from) => {
      if (from === session && executionContextId === this.context) this.context = undefined;
    });
    this.devtools.on('Runtime.bindingCalled', ({ name, payload, executionContextId }, from) => {
      if (from === session && name === CALL && executionContextId === this.context)
        void this.receive(() => unpack(payload));
    });
    this.devtools.tell('Runtime.enable', undefined, session);
    this.devtools.tell('Runtime.addBinding', { name: CALL }, session);
  }

  /**
   * Answers a request of the page. A request with a body is a call that was too large for a message. One without a body
   * asks for the next piece of a parcel.
   */
  serve(path: string, body: Uint8Array | undefined): Piece | undefined {
    if (!body) return this.parcels.nextPiece(path.slice(BRIDGE_PATH.length));
    void this.receive(() => fromFrame(body));
    return { status: 200, body: new Uint8Array() };
  }

  private async receive(read: () => unknown) {
    const call = readCall(read);
    if (!call) return;
    const { id, object, member, args } = call;
    for (const event of this.eventsToSend?.splice(0) ?? []) this.send(event, true);
    this.eventsToSend = undefined;
    const caller = this.context;
    const reply = (message: HostMessage) => {
      if (caller === this.context) this.send(message); // otherwise the page was reloaded meanwhile
    };
    try {
      const value = await this.answer(object, member, args);
      reply(isLongList(value) ? { id, list: this.parcels.add(slices(value)) } : { id, value });
    } catch (error) {
      const { message, code } = error instanceof Error ? (error as NodeJS.ErrnoException) : { message: String(error) };
      reply({ id, error: { message, code } });
    }
  }

  private send(message: HostMessage, now = false) {
    if (this.eventsToSend && !now) {
      this.eventsToSend.push(message);
      return;
    }
    if (this.context === undefined) return;
    let packed = pack(message);
    if (packed.bytes.length || packed.line.length > MAX_MESSAGE_LENGTH)
      packed = pack({ parcel: this.parcels.add([{ data: toFrame(packed), last: true }]) } satisfies HostMessage);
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

/** Returns undefined when the message isn't a call. Then nobody waits for a reply. */
function readCall(read: () => unknown): Call | undefined {
  try {
    const call = read() as Partial<Call> | undefined;
    if (typeof call?.id === 'number') return call as Call;
    throw new Error('It has no number');
  } catch (error) {
    console.warn('[Bridge] A message of the page was left out:', error);
    return undefined;
  }
}
