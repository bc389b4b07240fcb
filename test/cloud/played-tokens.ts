import { randomUUID } from 'node:crypto';

/** The logins that a played service has given. */
export class PlayedTokens {
  /** Seconds. */
  lifetime = 3600;
  /** Whether a refreshed login gets a new refresh token too. */
  rotates = true;
  private readonly users = new Map<string, { user: string; until: number }>();
  private readonly codes = new Map<string, string>();
  private readonly refreshers = new Map<string, string>();

  codeFor(user: string): string {
    const code = `${randomUUID()}/+=`; // has to be encoded
    this.codes.set(code, user);
    return code;
  }

  /** The reply to a question for tokens; nothing when its code or token is none of ours, or has been used. */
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
    this.users.set(access, { user, until: Date.now() + this.lifetime * 1000 });
    if (refresh) this.refreshers.set(refresh, user);
    return { access_token: access, expires_in: this.lifetime, refresh_token: refresh };
  }

  /** Who asks with this header. */
  userOf(authorization = ''): string | undefined {
    const login = this.users.get(authorization.replace('Bearer ', ''));
    return login && login.until > Date.now() ? login.user : undefined;
  }

  all = (): string[] => [...this.users.keys(), ...this.refreshers.keys()];

  /** Tokens in use are refused from now on, but can be refreshed. */
  revoke() {
    this.users.clear();
  }

  /** Nobody is signed in any more. */
  forget() {
    this.revoke();
    this.refreshers.clear();
  }
}
