import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { decimal, fmtDate, serverQty } from '@/ui/format';

export type Part = { code: string; days: unknown; detail?: string | null };

const years = (n: unknown) => decimal(serverQty(String(n ?? '')));
const days = (n: unknown) => serverQty(String(n ?? ''));

/** What a part of the yearly days is called. `short`: as a list needs it. */
export function partLabel({ code, detail }: Part, short = false): string {
  const { t } = i18n;
  const own = detail ?? '';
  switch (code) {
    case 'base':
      if (!own) return t('mobile.hr2.w.elig.basis.base');
      return codeText(short ? 'mobile.hr2.w.elig.cat_short.' : 'mobile.hr2.w.elig.cat.', own);
    case 'seniority':
      return t('mobile.hr2.w.elig.basis.seniority', { years: years(own) });
    case 'children':
      return own === 'disabled'
        ? t('mobile.hr2.w.elig.basis.disabled_child')
        : t('mobile.hr2.w.elig.basis.children', { n: own });
    case 'extra':
      return own || t('mobile.hr2.w.elig.basis.extra');
    case 'prorate':
      return t('mobile.hr2.w.elig.basis.hired', { date: fmtDate(own) });
    case 'hr':
      return t('mobile.hr2.w.elig.basis.hr', { reason: own });
    case 'accrues':
    case 'none':
      return t(`mobile.hr2.w.elig.basis.${code}`);
    default:
      return code;
  }
}

/** The days of a part as they stand in a sum: "21", "+2", "× 6/12". */
export const partDays = ({ code, days: n }: Part) =>
  code === 'prorate' ? `× ${days(n)}/12` : code === 'base' ? days(n) : `+${days(n)}`;

const OWN_REASON = 'set by HR: ';
/** Older servers write it in English. */
function coded(text: string): string {
  if (text === 'accrues monthly') return 'accrues:0:';
  if (text === 'no entitlement') return 'none:0:';
  const base = /^base ([\d.]+)/.exec(text)?.[1];
  if (!base) return text;
  const [, more, worked] = /seniority \+([\d.]+) \(([\d.]+) yrs\)/.exec(text) ?? [];
  const [, months, hired] = /× (\d+)\/12 \(hired ([\d-]+)\)/.exec(text) ?? [];
  return [`base:${base}:`, more && `seniority:${more}:${worked}`, months && `prorate:${months}:${hired}`]
    .filter(Boolean)
    .join('|');
}

/** How an entitlement was made up, on one line. */
export function formatBasis(basis: string | null | undefined): string {
  if (!basis) return '';
  if (basis.startsWith(OWN_REASON)) return partLabel({ code: 'hr', days: 0, detail: basis.slice(OWN_REASON.length) });
  const text = coded(basis);
  if (!/^(base|accrues|none|hr):/.test(text)) return text;
  return text
    .split('|')
    .map((one) => {
      const [code, n, ...detail] = one.split(':');
      const part = { code, days: n, detail: detail.join(':') };
      const label = partLabel(part, true);
      if (code === 'base') return `${label}: ${days(n)}`;
      if (code === 'prorate') return `${partDays(part)} (${label})`;
      return ['seniority', 'children', 'extra'].includes(code) ? `${partDays(part)} ${label}` : label;
    })
    .join(' ');
}
