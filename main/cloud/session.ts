import type { CloudReply } from '#bridge/cloud';
import type { SendRequest } from './send-request.ts';
import { getAuthRefreshUrl, getAuthTokenUrl, getNimbrelInstance, type Server } from './oauth.ts';
import { getAuthToken, type Tokens } from './token-endpoint.ts';

/** A login, and the server that it belongs to. */
export interface Session extends Tokens {
  host: string;
}
/** Keeps the login in the settings of the program for the next start. */
export interface StoredSession {
  /** Returns undefined when there is no login, or when it was encrypted for somebody else. */
  read(): Promise<Session | undefined>;
  /** Resolves to whether the next start will find the login. */
  write(session: Session | undefined): Promise<boolean>;
  /** Resolves when everything is written. */
  settled(): Promise<unknown>;
}

/** Returns undefined when nobody is signed in. */
export type Login = () => Promise<CloudReply<Session | undefined>>;

interface SessionOptions {
  sendRequest: SendRequest;
  instances: readonly Server[];
  stored: StoredSession;
  /** Lets the user sign in. Returns undefined when they don't. */
  askForCode(server: Server): Promise<string | undefined>;
}

const notSignedIn = { failure: { reason: 'notSignedIn' } } as const;

/**
 * The login that all parts of the program share: the user is asked only once, and each token is refreshed only once.
 */
export class CloudSession {
  /** Whether the next start will find the login. */
  isKept = true;
  onChange = () => {};
  private session: Session | undefined;
  /** Resolves when the stored login has been read. The first call that needs a login starts this. */
  private restored: Promise<void> | undefined;
  private lastHost = '';
  /** How often the user has logged out or closed the login page. */
  private refusals = 0;
  private readonly options: SessionOptions;

  constructor(options: SessionOptions) {
    this.options = options;
  }

  /** Whether somebody is signed in, also while their token has to be refreshed. */
  get isAuthenticated(): boolean {
    return !!this.session && (!!this.session.refreshToken || this.session.accessExpiry > Date.now());
  }

  /** Returns the login with a token that should be valid. Never asks the user. */
  readonly current: Login = async () => {
    this.restored ??= this.restore();
    await this.restored;
    const { session } = this;
    return !session || session.accessExpiry > Date.now() ? { value: session } : this.refresh();
  };

  /**
   * Returns a login for one piece of work. The user is asked to sign in if necessary. When they refuse or log out, the
   * login stays refused for this work.
   */
  forWork(host?: string): Login {
    const { refusals } = this;
    const login: Login = async () => {
      const reply = await this.current();
      if (refusals !== this.refusals) return notSignedIn; // even if somebody has signed in again meanwhile
      return 'failure' in reply || reply.value ? reply : this.login(host ?? this.lastHost);
    };
    return login;
  }

  /** Marks a token as refused by the service. Late answers about an old token don't affect the new one. */
  expire({ accessToken }: Session) {
    if (this.session?.accessToken === accessToken) this.session = { ...this.session, accessExpiry: 0 };
  }

  logout() {
    this.refusals++;
    this.setSession(undefined);
  }

  private async restore() {
    const { refusals } = this;
    const session = await this.options.stored.read();
    if (!session || refusals !== this.refusals) return;
    this.session = session;
    this.lastHost = session.host;
    this.onChange();
  }

  private readonly refresh = shared(async (): Promise<CloudReply<Session | undefined>> => {
    const { session, refusals, options } = this;
    const server = session && getNimbrelInstance(options.instances, session.host);
    if (!session?.refreshToken || !server) return this.setSession(undefined);
    const reply = await getAuthToken(options.sendRequest, getAuthRefreshUrl(server, session.refreshToken));
    if (refusals !== this.refusals) return notSignedIn;
    if ('tokens' in reply) {
      const { refreshToken = session.refreshToken } = reply.tokens;
      return this.setSession({ host: session.host, ...reply.tokens, refreshToken });
    }
    return reply.isFinal ? this.setSession(undefined) : { failure: reply.failure };
  });

  private readonly login = shared(async (host: string): Promise<CloudReply<Session | undefined>> => {
    const { refusals, options } = this;
    const server = getNimbrelInstance(options.instances, host);
    if (!server) return { failure: { reason: 'noServer' } };
    const code = await options.askForCode(server);
    if (!code) this.refusals++;
    if (!code || refusals !== this.refusals) return notSignedIn;
    const reply = await getAuthToken(options.sendRequest, getAuthTokenUrl(server, code));
    if (refusals !== this.refusals) return notSignedIn;
    return 'tokens' in reply
      ? this.setSession({ host: server.instanceUrl, ...reply.tokens })
      : { failure: reply.failure };
  });

  private setSession(session: Session | undefined): { value: Session | undefined } {
    this.session = session;
    this.lastHost = session?.host ?? this.lastHost;
    this.onChange();
    void this.options.stored.write(session).then((isKept) => {
      if (isKept === this.isKept) return;
      this.isKept = isKept;
      this.onChange();
    });
    return { value: session };
  }
}

/** Wraps work so that it never runs twice at a time. Calls that come while it runs get the same result. */
function shared<Args extends unknown[], Result>(work: (...args: Args) => Promise<Result>) {
  let running: Promise<Result> | undefined;
  return function runShared(...args: Args) {
    running ??= work(...args).finally(() => {
      running = undefined;
    });
    return running;
  };
}
