import type { PortalSummary } from '@/core/portal';
import { i18n } from '@/i18n/i18n';
import { monthName, parseIso } from '@/ui/days';
import { joined } from '@/ui/format';

/** The caption of the month's sales. */
export function salesLabel(summary: PortalSummary | null): string {
  const { from = '', name = '' } = summary?.month ?? {};
  return joined(
    i18n.t('portal.card_sales'),
    parseIso(from) ? monthName(Number(from.slice(5, 7)), i18n.language) : name,
  );
}

export const owes = (summary: PortalSummary | null) => Number(summary?.debt) > 0;
