import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { numberOf } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import type { PmClass } from '../productMargin';
import { pct } from '../report/format';
import { CLASS_TONE } from './rules';

export function ClassPill({ of }: { of: PmClass | null | undefined }) {
  const { t } = useTranslation();
  return of ? <Pill label={t(`mobile.rep3.pm.group.${of}`)} tone={CLASS_TONE[of]} /> : null;
}

/** How the sales have changed, or that there was nothing to compare with. */
export function Change({ by, isNew }: { by: Amount | null; isNew?: boolean }) {
  const { t } = useTranslation();
  if (isNew) return <Pill label={t('mobile.rep3.pm.new')} tone="blue" />;
  return by === null ? null : <Pill label={pct(by, true)} tone={numberOf(by) >= 0 ? 'green' : 'red'} />;
}

const STEP = 40;

/** The first rows of a long list, and more at each press. Another `question` begins with the first ones again. */
export function useFirst<R>(rows: readonly R[], question: string) {
  const [now, setNow] = useState({ question, count: STEP });
  if (now.question !== question) setNow({ question, count: STEP });
  return {
    items: rows.slice(0, now.count),
    total: rows.length,
    loadMore: () => setNow({ question, count: now.count + STEP }),
  };
}
