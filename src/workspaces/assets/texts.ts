import type { Amount } from '@/core/amount';
import { getApiBase } from '@/core/server';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { ownName } from '@/i18n/ownName';
import { moneyPlain, writeNumber } from '@/ui/format';
import { numberOf } from '@/ui/numbers';

/** Where the screens lie. */
export const FA = '/manage/finance/fixed-assets';
export const cardPath = (id: string) => ({ pathname: `${FA}/asset/[id]`, params: { id } }) as const;
export const countPath = (id: string) => ({ pathname: `${FA}/[id]`, params: { id } }) as const;
export const disposalPath = (id: string) => ({ pathname: `${FA}/disposal/[id]`, params: { id } }) as const;

/** An amount without its currency; what is missing or no number is 0. */
export const amt = (value: Amount | null | undefined) => moneyPlain(numberOf(value));
export const isSameAmount = (a: Amount | null | undefined, b: Amount | null | undefined) =>
  Math.abs(numberOf(a) - numberOf(b)) < 0.005;

/** "03.2026" of a month or a day; nothing stays nothing. */
export const fmtMonth = (month: string | null | undefined) =>
  month ? `${month.slice(5, 7)}.${month.slice(0, 4)}` : '';

export type Named = { name: string; name_en?: string | null; name_ru?: string | null };
/** In the language of the screen, where it has such a name. */
export function localName(record: Named | null | undefined): string {
  if (!record) return '';
  return ownName(i18n.language, record.name, record.name_ru, record.name_en);
}
type Categorised = { category?: string | null; category_en?: string | null; category_ru?: string | null };
export const catLabel = ({ category, category_en, category_ru }: Categorised) =>
  localName({ name: category ?? '', name_en: category_en, name_ru: category_ru });

/** Where the company's web pages lie: the server's address without its path. */
export const webOrigin = () => /^https?:\/\/[^/]+/i.exec(getApiBase())?.[0] ?? getApiBase();

// ---------------------------------------------------------------- the server's codes

const of = (family: string) => (code: string) => codeText(`mobile.fa3.${family}.`, code);
export const statusText = of('st');
export const eventText = of('ev');
export const disposalKindText = of('dk');
export const disposalStatusText = of('ds');
export const settlementText = of('settle');
export const sourceText = of('src');
export const methodText = of('method');
export const scheduleText = of('sched');
/** With the rate, as where a group is chosen. */
export const taxGroupText = of('tg');
/** The name alone. */
export const taxGroupName = of('tb.g');

export const countStatusText = (code: string) => codeText('fa.cnt.st.', code);
export const countResultText = (code: string) => codeText('fa.cnt.res.', code);

/** A share in percent, as the tax rules write it. */
export const percent = (value: Amount) => `${writeNumber(numberOf(value), { most: 2, mark: ',' })}%`;
