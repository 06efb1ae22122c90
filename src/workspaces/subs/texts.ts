import { codeText } from '@/i18n/codeText';
import { i18n, textOf } from '@/i18n/i18n';
import { fmtDate, money } from '@/ui/format';
import type { Skipped } from './billing';
import type { SubsEvent } from './contracts';

export const statusText = (status: string) => codeText('mobile.subs4.st.', status);

/** Why a contract was not billed. */
export function whySkipped({ error: { code, message } }: Skipped): string {
  if (!code) return message ?? '';
  const key = ['mobile.subs4.errors.', 'crm.errors.'].map((section) => section + code).find((one) => i18n.exists(one));
  return key ? textOf(key) : message || code;
}

/** A line of a contract's history in words. */
export function eventText({ kind, message, meta }: SubsEvent): string {
  const { t } = i18n;
  const { from, to, auto, total, end_date } = meta ?? {};
  const text = message ?? '';
  const said = message ? `: ${message}` : '';
  switch (kind) {
    case 'status': {
      const change = { from: from ? statusText(from) : '', to: to ? statusText(to) : '' };
      return t('mobile.subs4.ev.status', change) + (auto ? '' : said);
    }
    case 'invoice':
      return t('mobile.subs4.ev.invoice', { doc: text, total: money(total ?? 0) });
    case 'renewed':
      return t('mobile.subs4.ev.renewed', { date: fmtDate(end_date) });
    case 'renewal':
      return t('mobile.subs4.ev.renewal', { doc: text });
    case 'reminder':
      return t('mobile.subs4.ev.reminder', { phone: text });
    case 'edit':
      return t('mobile.subs4.ev.edit', { fields: text });
    case 'lines':
      return t('mobile.subs4.ev.lines');
    default:
      return t('mobile.subs4.ev.created') + said;
  }
}
