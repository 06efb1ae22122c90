import type { Sessions } from './auth';
import { Refusal } from './kit';

/** What goes wrong on demand, so that a dead spot or a refusal can be played again. */
export type Fault = {
  kind: Kind;
  /** The beginning of the calls it meets: "POST /sales" or "/sales", or several such; without it, any call. */
  match?: string | readonly string[];
  /** How many calls it meets; once when missing. */
  times?: number;
  /** For "status" (503 when missing) and "reject". */
  status?: number;
  code?: string;
  message?: string;
  /** For "delay". */
  ms?: number;
};
type Kind =
  | 'status' // answers with an error
  | 'drop' // does the work and loses the answer
  | 'dead' // the call never gets through
  | 'hang' // never answers
  | 'delay' // answers late
  | 'html' // somebody else's page answers with success, as a Wi-Fi does before one has signed in to it
  | 'expire' // the access tokens have run out when the call arrives
  | 'replace' // everybody has signed in on another phone when the call arrives
  | 'reject' // turns a synchronised operation down inside a successful answer, with `code` as the reason
  | 'no_result'; // a successful answer that says nothing about the operation

/** The answer was lost on its way, or the call never arrived. */
export class Lost extends Error {
  name = 'Lost';
}

type Work = () => Promise<Response>;

const HAPPEN: Record<Kind, (fault: Fault, work: Work, sessions: Sessions) => Promise<Response>> = {
  status: async ({ status = 503, code = 'demo_fault', message }) =>
    Response.json({ detail: { code, message } }, { status }),
  drop: async (_, work) => {
    await work();
    throw new Lost('the answer was lost');
  },
  dead: async () => {
    throw new Lost('no connection');
  },
  hang: () => new Promise(() => {}),
  delay: async ({ ms = 3000 }, work) => {
    await new Promise((resolve) => setTimeout(resolve, ms));
    return work();
  },
  html: async () =>
    new Response('<html><body>Wi-Fi: sign in to go online</body></html>', { headers: { 'Content-Type': 'text/html' } }),
  expire: (_, work, sessions) => {
    sessions.expire();
    return work();
  },
  replace: (_, work, sessions) => {
    sessions.replace();
    return work();
  },
  reject: async ({ code = null }) => Response.json({ results: [{ status: 'rejected', conflict_reason: code }] }),
  no_result: async () => Response.json({ results: [] }),
};

export class Faults {
  private waiting: Fault[] = [];
  private unmet = new Set<Fault>();

  constructor(private sessions: Sessions) {}

  next(fault: Fault) {
    if (!Object.hasOwn(HAPPEN, fault.kind)) throw new Refusal(422, `kind: ${Object.keys(HAPPEN).join(', ')}`);
    const one = { times: 1, ...fault };
    this.waiting.push(one);
    this.unmet.add(one);
  }
  clear() {
    this.waiting = [];
  }
  /** Ends them all, and tells which of them no call has met. */
  end() {
    const unmet = [...this.unmet];
    this.clear();
    this.unmet.clear();
    return unmet;
  }

  private take(method: string, path: string): Fault | undefined {
    const meets = (begin: string) => (begin[0] === '/' ? path : `${method} ${path}`).startsWith(begin);
    const fault = this.waiting.find(({ match = '' }) => [match].flat().some(meets));
    if (fault) this.unmet.delete(fault);
    if (fault?.times && --fault.times <= 0) this.waiting.splice(this.waiting.indexOf(fault), 1);
    return fault;
  }

  /** Does the work of a call, unless a fault meets it. A write that was accepted before is not refused any more. */
  async around(method: string, path: string, work: Work, accepted: boolean): Promise<Response> {
    const fault = this.take(method, path);
    const refuses = fault?.kind === 'reject' || (fault?.kind === 'status' && (fault.status ?? 503) < 500);
    return fault && !(accepted && refuses) ? HAPPEN[fault.kind](fault, work, this.sessions) : work();
  }
}
