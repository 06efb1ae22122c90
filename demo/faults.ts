/** What goes wrong on demand, so that a dead spot or a refusal can be played again. */
export type Fault = {
  /** Method and beginning of the path, such as "POST /sales"; without it, any call. */
  match?: string;
  /**
   * status: answers with an error; drop: does the work and loses the answer; dead: does nothing and never gets through;
   * hang: never answers; delay: answers late; html: a stray page answers with 200.
   */
  kind: 'status' | 'drop' | 'dead' | 'hang' | 'delay' | 'html';
  status?: number;
  code?: string;
  message?: string;
  ms?: number;
  /** How many calls it meets; once when missing. */
  times?: number;
};

export class Lost extends Error {}

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

export class Faults {
  waiting: Fault[] = [];

  next(fault: Fault) {
    this.waiting.push({ times: 1, ...fault });
  }
  clear() {
    this.waiting = [];
  }

  private take(method: string, path: string): Fault | undefined {
    const fault = this.waiting.find((f) => !f.match || `${method} ${path}`.startsWith(f.match));
    if (fault?.times && --fault.times <= 0) this.waiting.splice(this.waiting.indexOf(fault), 1);
    return fault;
  }

  async around(method: string, path: string, work: () => Promise<Response>, repeated = false): Promise<Response> {
    const fault = this.take(method, path);
    const judged = repeated && fault?.kind === 'status' && (fault.status ?? 503) < 500; // it was taken once
    if (!fault || judged) return work();
    switch (fault.kind) {
      case 'status':
        return Response.json(
          { detail: { code: fault.code ?? 'demo_fault', message: fault.message } },
          { status: fault.status ?? 503 },
        );
      case 'drop':
        await work();
        throw new Lost('the answer was lost');
      case 'dead':
        throw new Lost('no connection');
      case 'hang':
        return new Promise(() => {});
      case 'delay':
        await wait(fault.ms ?? 3000);
        return work();
      case 'html':
        return new Response('<html><body>Wi-Fi: sign in to go online</body></html>', {
          headers: { 'Content-Type': 'text/html' },
        });
    }
  }
}
