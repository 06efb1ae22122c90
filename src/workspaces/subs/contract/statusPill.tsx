import { Pill } from '@/ui/rows';
import { type Tone, toneOf } from '@/ui/theme';
import { statusText } from '../texts';

const STATUS_TONE: Record<string, Tone> = {
  draft: 'grey',
  trial: 'blue',
  active: 'green',
  suspended: 'orange',
  cancelled: 'red',
  ended: 'grey',
};

export const SubsStatusPill = ({ s }: { s: string }) => <Pill label={statusText(s)} tone={toneOf(STATUS_TONE, s)} />;
