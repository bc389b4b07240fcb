import { randomUUID } from 'node:crypto';

/** The logins to a simulated service. */
export class SimulatedTokens {
  lifetimeSeconds = 3600;
  /** Whether a refreshed login gets a new refresh token too. */
  rotates = true;
  private readonly users = new Map<string, { user: string; until: number }>();
  private readonly codes = new Map<string, string>();
  private readonly refreshers = new Map<string, string>();

  codeFor(user: string): string {
    const code = `${randomUUID()}/+=`; // its last characters have to be encoded
    this.codes.set(code, user);
    return code;
  }

  /** Returns the reply to a request for tokens, or undefined when its code or token is unknown or already used. */
  exchange(query: URLSearchParams): object | undefined {
    const isCode = query.get('grant_type') === 'authorization_code';
    const usersByGrant = isCode ? this.codes : this.refreshers;
    const grant = query.get(isCode ? 'code' : 'refresh_token') ?? '';
    const user = usersByGrant.get(grant);
    if (user === undefined) return undefined;
    const getsRefreshToken = isCode || this.rotates;
    if (getsRefreshToken) usersByGrant.delete(grant);
    const access = randomUUID();
    const refresh = getsRefreshToken ? randomUUID() : undefined;
    this.users.set(access, { user, until: Date.now() + this.lifetimeSeconds * 1000 });
    if (refresh) this.refreshers.set(refresh, user);
    return { access_token: access, expires_in: this.lifetimeSeconds, refresh_token: refresh };
  }

  /** Returns the user whose token is in this header. */
  userOf(authorization = ''): string | undefined {
    const login = this.users.get(authorization.replace('Bearer ', ''));
    return login && login.until > Date.now() ? login.user : undefined;
  }

  all = (): string[] => [...this.users.keys(), ...this.refreshers.keys()];

  /** Refuses all current tokens from now on. They can be refreshed. */
  revoke() {
    this.users.clear();
  }

  /** Logs out everybody. */
  forget() {
    this.revoke();
    this.refreshers.clear();
  }
}
