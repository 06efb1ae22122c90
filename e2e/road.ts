import type { Page } from 'playwright-core';
import type { Phone, PhoneOptions } from './phone';

/** One main job from end to end. It fails by throwing. */
export type Road = (tools: {
  base: string;
  /** A phone of its own for one of the demo company's people, or "none" for nobody. */
  open: (options?: Partial<PhoneOptions>) => Promise<Phone>;
  settled: (page: Page) => Promise<boolean>;
}) => Promise<void>;

/** Makes the company's server fail: see the demo company's faults. */
export const fault = (page: Page, data: object) =>
  page.request.post(new URL('/api/demo/faults', page.url()).href, { data });

/** The server does the next write to a path with this end, and its answer is lost. A browser repeats one that the server drops. */
export async function loseAnswer(page: Page, end: string) {
  let lost = false;
  await page.route(
    ({ pathname }) => pathname.endsWith(end),
    async (route) => {
      if (lost || route.request().method() === 'GET') return route.fallback();
      lost = true;
      await route.fetch();
      await route.abort();
    },
  );
}

export function equal(found: unknown, wanted: unknown, what: string) {
  if (JSON.stringify(found) !== JSON.stringify(wanted))
    throw new Error(`${what}: ${JSON.stringify(found)} in place of ${JSON.stringify(wanted)}`);
}

/** Waits until the phone has written down what it has heard: before a reload, or before the network goes. */
export const saved = (page: Page) => page.waitForFunction(() => window.phone.statements === 0);
