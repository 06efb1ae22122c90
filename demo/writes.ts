import { now, type Row } from './kit';

/** The write that a request carries, if it can be told from others when it is sent again. */
export async function readWrite(request: Request): Promise<Row | null> {
  if (request.method === 'GET' || !request.headers.get('Content-Type')?.includes('json')) return null;
  const sent =
    (await request
      .clone()
      .json()
      .catch(() => null)) ?? {};
  const captured_at = request.headers.get('X-Captured-At');
  const own = sent.client_ref ?? sent.client_action_id ?? sent.client_uuid ?? sent.ops?.[0]?.op_id;
  const id = own ?? (request.method === 'POST' ? sent.id : null) ?? (captured_at && captured_at + JSON.stringify(sent));
  return id ? { ...sent, ...sent.ops?.[0], id, captured_at } : null;
}

/** Lets a write happen once, however often and however soon it is sent again: the first answer serves them all. */
export class Writes {
  private answers = new Map<string, Promise<Response | null>>();

  /** `received` gets the writes that were queued on a phone, in the order in which they were accepted. */
  constructor(private received: Row[]) {}

  private mark = ({ method, url }: Request, { id }: Row) => `${method} ${url} ${id}`;

  accepted = async (request: Request, write: Row) => Boolean(await this.answers.get(this.mark(request, write)));

  async once(request: Request, write: Row, work: () => Promise<Response>): Promise<Response> {
    const mark = this.mark(request, write);
    while (this.answers.has(mark)) {
      const first = await this.answers.get(mark);
      if (first) return first.clone();
    }
    const answer = work();
    const kept = answer
      .catch(() => null)
      .then((a) => {
        if (!a?.ok) {
          this.answers.delete(mark); // what was refused may be tried again
          return null;
        }
        const { pathname: path } = new URL(request.url);
        if (write.captured_at) this.received.push({ ...write, path, received_at: now() });
        return a.clone();
      });
    this.answers.set(mark, kept);
    return answer;
  }
}
