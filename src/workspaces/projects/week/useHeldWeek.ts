import { useFresh } from '@/ui/useFresh';
import { projectErr } from '../errors';
import { monday } from '../hours';
import { usePrjWeek } from './store';
import { openWeek } from './sync';

/** The projects of the week that is being written, as a field takes them. Who comes by a link has none yet: it is loaded. */
export function useHeldWeek(week_start = monday()) {
  const week = usePrjWeek((s) => s.week);
  const { error, reload } = useFresh(week ? null : () => openWeek(week_start), { errorText: projectErr });
  return { data: week?.projects ?? null, week, error, reload };
}
