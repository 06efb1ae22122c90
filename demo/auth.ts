import { randomUUID } from 'node:crypto';
import type { Company } from './company';
import { body, type Ctx, need, Refusal, refuse, uuid } from './kit';
import { CODE, PASSWORD, PEOPLE, type Person } from './people';

const ACCESS_LIFE = 120_000;

type Session = { person: Person; access: string; refresh: string; until: number };

/** The sessions of the staff: access tokens live two minutes, a refresh token works once. */
export class Sessions {
  private all: Session[] = [];
  private replaced = new Set<string>();

  open(person: Person) {
    const claims = {
      sub: person.id,
      tid: uuid(`tenant ${person.company}`),
      role: person.role,
      perms: person.perms,
      jti: randomUUID(),
    };
    const part = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
    const access = `${part({ alg: 'none' })}.${part(claims)}.`;
    const session = { person, access, refresh: randomUUID(), until: Date.now() + ACCESS_LIFE };
    this.all.push(session);
    return { access_token: access, refresh_token: session.refresh };
  }
  whose(token: string): Person | undefined {
    if (this.replaced.has(token)) refuse(401, 'session_replaced');
    return this.all.find((s) => s.access === token && s.until > Date.now())?.person;
  }
  renew(refresh: string) {
    if (this.replaced.has(refresh)) refuse(401, 'session_replaced');
    const session = this.all.find((s) => s.refresh === refresh);
    if (!session) throw new Refusal(401, { code: 'invalid_refresh' });
    this.all.splice(this.all.indexOf(session), 1);
    return this.open(session.person);
  }
  close(refresh: string) {
    this.all = this.all.filter((s) => s.refresh !== refresh);
  }
  /** All access tokens run out now. */
  expire() {
    for (const session of this.all) session.until = 0;
  }
  /** Somebody signs in on another phone. */
  replace() {
    for (const { access, refresh } of this.all.splice(0)) this.replaced.add(access).add(refresh);
  }
}

export function auth({ app, sessions }: Company) {
  const challenges = new Map<string, Person>();
  const by = (field: 'email' | 'phone', value: unknown) => PEOPLE.find((p) => p[field] === String(value).toLowerCase());

  app.post('/auth/login', async (c) => {
    const { email, password } = await body(c);
    const person = by('email', email);
    if (!person || password !== PASSWORD) throw new Refusal(401, 'E-poçt və ya şifrə yanlışdır.');
    if (!mfa.has(person.id)) return c.json(sessions.open(person));
    const mfa_token = randomUUID();
    challenges.set(mfa_token, person);
    return c.json({ mfa_required: true, mfa_token });
  });
  app.post('/auth/login/mfa', async (c) => {
    const { mfa_token, code } = await body(c);
    const person = challenges.get(mfa_token);
    challenges.delete(mfa_token);
    if (!person || code !== CODE) refuse(401, 'invalid_mfa');
    return c.json(sessions.open(person));
  });
  app.post('/auth/otp/request', async (c) => {
    const person = by('phone', (await body(c)).phone);
    if (!person) throw new Refusal(404, 'Bu nömrə ilə istifadəçi yoxdur.');
    const challenge_id = randomUUID();
    challenges.set(challenge_id, person);
    return c.json({ challenge_id });
  });
  app.post('/auth/otp/verify', async (c) => {
    const { challenge_id, code } = await body(c);
    const person = challenges.get(challenge_id);
    if (!person || code !== CODE) throw new Refusal(401, 'Kod yanlışdır.');
    if (mfa.has(person.id)) refuse(403, 'mfa_required');
    return c.json(sessions.open(person));
  });
  app.post('/auth/refresh', async (c) => c.json(sessions.renew((await body(c)).refresh_token)));
  app.post('/auth/logout', async (c) => {
    sessions.close((await body(c)).refresh_token);
    return c.body(null, 204);
  });

  const mfa = new Set(PEOPLE.filter((p) => p.mfa).map((p) => p.id));
  const checkCode = (code: unknown) => code === CODE || refuse(400, 'wrong_code');
  app.get('/auth/me', (c) => {
    const me = need(c);
    return c.json({ id: me.id, name: me.name, email: me.email, role: me.role, mfa_enabled: mfa.has(me.id) });
  });
  app.get('/auth/me/ui-layout', (c) => c.json({ hidden: need(c).hidden ?? [] }));
  app.post('/auth/mfa/setup', (c) => {
    const me = need(c);
    const secret = 'JBSWY3DPEHPK3PXP';
    return c.json({
      secret,
      otpauth_uri: `otpauth://totp/Tarquen%20ERP:${me.email}?secret=${secret}&issuer=Tarquen%20ERP`,
    });
  });
  const done = (c: Ctx) => c.body(null, 204);
  app.post('/auth/mfa/verify', async (c) => {
    const me = need(c);
    checkCode((await body(c)).code);
    mfa.add(me.id);
    return done(c);
  });
  app.post('/auth/mfa/disable', async (c) => {
    const me = need(c);
    const { password, code } = await body(c);
    if (password !== PASSWORD) refuse(400, 'wrong_password');
    checkCode(code);
    mfa.delete(me.id);
    return done(c);
  });
}
