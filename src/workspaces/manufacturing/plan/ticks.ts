import { useState } from 'react';
import { toggledSet } from '@/ui/toggled';

type Ticks = { ids: ReadonlySet<string>; of: unknown };

/**
 * Which rows of a plan are ticked: all that can be, until somebody changes that, and again with each new plan. `hold` keeps
 * them as they are while something is done with them.
 */
export function useTicks(plan: unknown, all: readonly string[]) {
  const [ticks, setTicks] = useState<Ticks | null>(null);
  const ids = ticks && (ticks.of === null || ticks.of === plan) ? ticks.ids : new Set(all);
  return {
    ticked: all.filter((id) => ids.has(id)),
    toggle: (id: string) => setTicks({ ids: toggledSet(ids, id), of: plan }),
    hold: () => setTicks({ ids, of: null }),
    /** The next plan begins with all of them. */
    release: () => setTicks((now) => now && { ...now, of: plan }),
  };
}
