/*
 * Signs people in and keeps their sessions in memory. Login by password or by phone code ends in
 * `Sessions.open`; a person with the second step on first gets a challenge, which
 * `/auth/login/mfa` turns into a session. Refreshing closes the old session and opens a new one.
 * The `secured` set decides who needs the second step, and the set-up routes at the end add to it
 * and take from it.
 */
import { randomUUID } from 'node:crypto';
import type { Company } from './company';
import { body, done, need, Refusal, refuse, uuid } from './kit';
import { CODE, PASSWORD, PEOPLE, type Person } from './people';

const ACCESS_LIFE = 120_000;

type Session = { person: Person; access: string; refresh: string; until: number };

/** The sessions of the staff: access tokens live two minutes, a refresh token works once. */
export class Sessions {
  private all: Session[] = [];
  /**
   * Refresh tokens that were used or signed out; `renew` turns them down.
   */
  private ended = new Set<string>();
  /**
   * Holds access and refresh tokens together, so `refuseReplaced` can be asked about either.
   */
  private replaced = new Set<string>();
  /**
   * Entries outlive their session, which is how `owner` still knows a token that has run out.
   */
  private owners = new Map<string, Person>();
  /** Who has the second step switched on. */
  readonly secured = new Set(PEOPLE.filter((p) => p.mfa).map((p) => p.id));
  /** What somebody may do by now. */
  rightsOf = (person: Person) => person.perms;

  /**
   * The random `jti` makes two tokens of the same person differ, and sessions are found by the
   * whole text of the token. The refresh token begins with the person's key, which `renew` relies
   * on.
   */
  open(person: Person) {
    const claims = {
      sub: person.id,
      tid: uuid(`company ${person.company}`),
      role: person.role,
      perms: this.rightsOf(person),
      jti: randomUUID(),
    };
    const part = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
    const access = `${part({ alg: 'none' })}.${part(claims)}.`;
    const refresh = `${person.key}.${randomUUID()}`;
    this.all.push({ person, access, refresh, until: Date.now() + ACCESS_LIFE });
    this.owners.set(access, person);
    return { access_token: access, refresh_token: refresh };
  }
  /** For whom a token was made, also when it has run out. */
  owner = (token: string) => this.owners.get(token);
  /** Who is signed in with a token. */
  whose(token: string): Person | undefined {
    // Rights are read again on each call, so a change in `rightsOf` counts without a new token.
    // The copy keeps the entry in `PEOPLE` as it is.
    const person = this.all.find((s) => s.access === token && s.until > Date.now())?.person;
    return person && { ...person, perms: this.rightsOf(person) };
  }
  /** The token tells its person, so that whoever is signed in stays so when the server is started again. */
  renew(refresh: unknown) {
    const token = String(refresh);
    // Asked first, so that a replaced session is told as such and not as `invalid_refresh`.
    this.refuseReplaced(token);
    // The dot belongs to the match: without it a token of 'anna2' would also fit the key 'anna'.
    const person = PEOPLE.find((p) => token.startsWith(`${p.key}.`));
    if (!person || this.ended.has(token)) throw new Refusal(401, { code: 'invalid_refresh' });
    // Closing comes before opening, so the same refresh token is found in `ended` the next time.
    this.close(token);
    return this.open(person);
  }
  refuseReplaced(token: string) {
    if (this.replaced.has(token)) refuse(401, 'session_replaced');
  }
  close(refresh: string) {
    this.ended.add(refresh);
    this.all = this.all.filter((s) => s.refresh !== refresh);
  }
  /** All access tokens run out now. */
  expire() {
    // The sessions stay in the list and their refresh tokens still work, so a client can renew.
    for (const session of this.all) session.until = 0;
  }
  /** Everybody signs in on another phone. */
  replace() {
    // `splice(0)` empties the list and hands over what was in it, so both tokens of each session
    // are marked while none stays signed in.
    for (const { access, refresh } of this.all.splice(0)) this.replaced.add(access).add(refresh);
  }
}

/**
 * Lets numbers written differently match: '+1 (23) 4-5' becomes '12345'.
 */
export const digits = (phone: unknown) => String(phone).replace(/\D/g, '');

export function auth({ app, sessions }: Company) {
  const challenges = new Map<string, Person>();
  const challenge = (person: Person) => {
    const id = randomUUID();
    challenges.set(id, person);
    return id;
  };

  app.post('/auth/login', async (c) => {
    const { email, password } = await body(c);
    // Only the typed address is trimmed and lowered, so addresses in `PEOPLE` must be in lower
    // case.
    const person = PEOPLE.find((p) => p.email === String(email).trim().toLowerCase());
    if (!person || password !== PASSWORD) throw new Refusal(401, 'E-poçt və ya şifrə yanlışdır.');
    if (sessions.secured.has(person.id)) return c.json({ mfa_required: true, mfa_token: challenge(person) });
    return c.json(sessions.open(person));
  });
  app.post('/auth/login/mfa', async (c) => {
    const { mfa_token, code } = await body(c);
    const person = challenges.get(mfa_token);
    if (!person || code !== CODE) return refuse(401, 'invalid_mfa');
    // Removed only after the right code: a mistyped one can be tried again, but a used challenge
    // opens no second session.
    challenges.delete(mfa_token);
    return c.json(sessions.open(person));
  });
  app.post('/auth/otp/request', async (c) => {
    const { phone } = await body(c);
    const person = PEOPLE.find((p) => digits(p.phone) === digits(phone));
    if (!person) throw new Refusal(404, 'Bu nömrə ilə istifadəçi yoxdur.');
    return c.json({ challenge_id: challenge(person) });
  });
  app.post('/auth/otp/verify', async (c) => {
    const { challenge_id, code } = await body(c);
    const person = challenges.get(challenge_id);
    if (!person || code !== CODE) throw new Refusal(401, 'Kod yanlışdır.');
    // A phone code does not stand in for the second step, so these people are refused here and
    // have to use their password.
    if (sessions.secured.has(person.id)) refuse(403, 'mfa_required');
    challenges.delete(challenge_id);
    return c.json(sessions.open(person));
  });
  app.post('/auth/refresh', async (c) => c.json(sessions.renew((await body(c)).refresh_token)));
  app.post('/auth/logout', async (c) => {
    sessions.close((await body(c)).refresh_token);
    return done(c);
  });

  app.get('/auth/me', (c) => {
    const { id, name, email, phone, role } = need(c);
    // Read from the live set, since `mfa` in `PEOPLE` tells only how it was at the start.
    return c.json({ id, name, email, phone, role, mfa_enabled: sessions.secured.has(id) });
  });
  app.get('/auth/me/ui-layout', (c) => c.json({ hidden: need(c).hidden ?? [] }));

  const secrets = new Map<string, string>(); // of the set-ups under way
  const checkCode = (code: unknown) => code === CODE || refuse(400, 'wrong_code');
  app.post('/auth/mfa/setup', (c) => {
    const me = need(c);
    const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';
    // 256 is a multiple of 32, so the remainder favours no letter; a byte of 33 gives 'B'.
    const secret = Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => letters[byte % 32]).join('');
    // A new set-up replaces the one before, and `/auth/mfa/verify` accepts only the latest secret.
    secrets.set(me.id, secret);
    const otpauth_uri = `otpauth://totp/Tarquen%20ERP:${me.email}?secret=${secret}&issuer=Tarquen%20ERP`;
    return c.json({ secret, otpauth_uri });
  });
  app.post('/auth/mfa/verify', async (c) => {
    const me = need(c);
    const { secret, code } = await body(c);
    if (secret !== secrets.get(me.id)) refuse(400, 'wrong_code');
    checkCode(code);
    sessions.secured.add(me.id);
    return done(c);
  });
  app.post('/auth/mfa/disable', async (c) => {
    const me = need(c);
    const { password, code } = await body(c);
    if (password !== PASSWORD) refuse(400, 'wrong_password');
    checkCode(code);
    sessions.secured.delete(me.id);
    return done(c);
  });
}
