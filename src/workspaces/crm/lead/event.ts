import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import type { CrmEvent } from '../records';

/** A line of a lead's history in words. */
export function eventText({ kind, meta, message }: CrmEvent): string {
  const { t } = i18n;
  const { from, to, cancelled, to_customer } = (meta ?? {}) as Record<string, string | undefined>;
  const told = message ?? '';
  switch (kind) {
    case 'status':
      return t('crm.ev.status', { from: from ?? '-', to }) + (message ? `: ${message}` : '');
    case 'owner':
      return t('crm.ev.owner', { to: to ?? t('crm.no_owner') });
    case 'edit': {
      const fields = told.split(', ').map((name) => codeText('crm.f.', name));
      return t('crm.ev.edit', { fields: fields.join(', ') });
    }
    case 'merge':
      return t('crm.ev.merge', { doc: told });
    case 'convert':
      return t('crm.ev.convert', { name: told });
    case 'import':
      return t('crm.ev.import', { file: told });
    case 'intake':
      return t('crm.ev.intake', { channel: told });
    case 'deal':
      return t('crm.ev.deal', { doc: told });
    case 'offer':
      return t('crm.ev.offer', { doc: told });
    case 'acts_closed':
      return t('crm.ev.acts_closed', { why: told, n: Number(cancelled ?? 0), c: Number(to_customer ?? 0) }).trim();
    default:
      return t('crm.ev.created');
  }
}
