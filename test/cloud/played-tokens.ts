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
    const [given, name] = isCode ? [this.codes, 'code'] : [this.refreshers, 'refresh_token'];
    const used = query.get(name) ?? '';
    const user = given.get(used);
    if (user === undefined) return undefined;
    const isNew = isCode || this.rotates;
    if (isNew) given.delete(used);
    const access = randomUUID();
    const refresh = isNew ? randomUUID() : undefined;
    this.users.set(access, { user, until: Date.now() + this.lifetime * 1000 });
    if (refresh) this.refreshers.set(refresh, user);
    return { access_token: access, expires_in: this.lifetime, refresh_token: refresh };
  }

  /** Who asks with this header. */
  userOf(authorization = ''): string | undefined {
    const held = this.users.get(authorization.replace('Bearer ', ''));
    return held && held.until > Date.now() ? held.user : undefined;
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
