import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { money } from '@/ui/format';
import type { CrmEvent } from '../records';

/** A line of a deal's history in words. */
export function eventText({ kind, meta, message }: CrmEvent): string {
  const { t } = i18n;
  const doc = message ?? '';
  const { from, to, mrr, one_off, status } = (meta ?? {}) as Partial<
    Record<'from' | 'to' | 'status', string> & Record<'mrr' | 'one_off', Amount>
  >;
  switch (kind) {
    case 'stage':
      return t('crm.deal.ev.stage', { from: from ?? '-', to }) + (message ? `: ${message}` : '');
    case 'owner':
      return t('crm.deal.ev.owner', { to: to ?? t('crm.no_owner') });
    case 'lines':
      return t('crm.deal.ev.lines', { mrr: money(mrr ?? 0), one_off: money(one_off ?? 0) });
    case 'offer':
      return t('crm.deal.ev.offer', { doc });
    case 'offer_st':
      return t('crm.deal.ev.offer_st', { doc, status: codeText('crm.deal.of_', status ?? '') });
    case 'contract':
      return t('crm.deal.ev.contract', { doc });
    case 'project':
      return t('crm.deal.ev.project', { doc });
    case 'edit':
      return t('crm.deal.ev.edit', { fields: doc });
    default:
      return t('crm.deal.ev.created');
  }
}
