import { create } from 'zustand';
import { onOtherUser } from '@/core/stored';
import { today } from '@/ui/days';
import { presetDays } from '../days';
import type { PmFilter } from '../productMargin';

type Filters = { f: PmFilter; set: (patch: Partial<PmFilter>) => void };
const start = (): PmFilter => ({ ...presetDays('this_month', today()), compare: 'prev' });

/** The filters of the margin report. The page of a product goes by them too, and they outlast both screens. */
export const usePmFilters = create<Filters>()((set) => ({
  f: start(),
  set: (patch) => set(({ f }) => ({ f: { ...f, ...patch } })),
}));
onOtherUser(() => usePmFilters.setState({ f: start() }));
