import { codeText } from '@/i18n/codeText';
import type { Tone } from '@/ui/theme';

/** For a `Pill`. */
export const countStatus = (status: string) => ({
  label: codeText('mobile.rest2.count.status.', status),
  tone: (status === 'posted' ? 'green' : 'grey') satisfies Tone as Tone,
});
