import type { TFunction } from 'i18next';
import { codeText } from '@/i18n/codeText';
import { dmy } from '@/ui/days';
import { lower, moneyPlain, NONE } from '@/ui/format';
import type { AvtoDealPrint } from '../deals';
import { km } from '../numbers';
import { PRINT_DOCS, type PrintDoc } from '../salesKit';

// The papers of a sale, which the phone writes itself: once as a model, which the screen and the page to share both show.

export type Paper = {
  head: [left: string, right: string];
  title: string;
  lines: string[];
  bullets: string[];
  after: string[];
  /** Who signs, side by side. */
  signatures: [string, string];
};

export const printDocOf = (doc: string | undefined): PrintDoc => PRINT_DOCS.find((one) => one === doc) ?? 'contract';

type Titled = { make: string; model: string; year: number | null };
const titleOf = ({ make, model, year }: Titled) => [make, model, year].filter(Boolean).join(' ');
const isKept = ({ status }: { status: string }) => status !== 'refunded';

function carLine(t: TFunction, car: AvtoDealPrint['vehicle_full']): string[] {
  if (!car) return [];
  const { vin, colour, engine, mileage_km } = car;
  const parts = [
    `${t('avto.car')}: ${titleOf(car)}, VIN ${vin}`,
    colour && `${lower(t('avto.colour'))} ${colour}`,
    engine,
    km(mileage_km),
  ];
  return [parts.filter(Boolean).join(', ')];
}

function depositText(t: TFunction, { payments, price }: AvtoDealPrint): string {
  const deposit = payments.find((one) => one.kind === 'deposit' && isKept(one))?.amount ?? '0';
  return t('salesA.pr_deposit_text', { amount: moneyPlain(deposit), price: moneyPlain(price) });
}

export const warrantyText = (
  t: TFunction,
  { warranty_months, warranty_km }: Pick<AvtoDealPrint, 'warranty_months' | 'warranty_km'>,
): string | null =>
  warranty_months || warranty_km
    ? t('salesA.pr_warranty', { m: warranty_months || NONE, km: warranty_km ? km(warranty_km) : NONE })
    : null;

function contract(t: TFunction, data: AvtoDealPrint): Pick<Paper, 'bullets' | 'after'> {
  const { payments, trade_in, trade_in_value } = data;
  const exchange =
    trade_in &&
    t('salesA.pr_trade_in', { car: titleOf(trade_in), vin: trade_in.vin, value: moneyPlain(trade_in_value) });
  return {
    bullets: payments
      .filter(isKept)
      .map(
        ({ kind, provider, amount }) =>
          `${codeText('salesA.pk_', kind)}${provider ? ` (${provider})` : ''}: ${moneyPlain(amount)} AZN`,
      ),
    after: [exchange, warrantyText(t, data)].filter((text) => text !== null),
  };
}

/** `day`: when it is printed. */
export function paperOf(t: TFunction, doc: PrintDoc, data: AvtoDealPrint, day: string): Paper {
  const { seller, customer, doc_no, totals } = data;
  const [sells, buys] = [t('salesA.pr_seller'), t('salesA.pr_buyer')];
  const text = {
    deposit_receipt: () => depositText(t, data),
    contract: () => t('salesA.pr_contract_price', { price: moneyPlain(totals.total) }),
    handover_act: () => t('salesA.pr_handover_text'),
  }[doc]();
  return {
    head: [seller?.name ?? '', `${doc_no} · ${dmy(day)}`],
    title: codeText('salesA.doc_', doc),
    lines: [
      `${sells}: ${seller?.name ?? ''}`,
      `${buys}: ${customer?.name ?? ''}, ${t('svcA.phone')}: ${customer?.phone ?? ''}`,
      ...carLine(t, data.vehicle_full),
      text,
    ],
    ...(doc === 'contract' ? contract(t, data) : { bullets: [], after: [] }),
    signatures: [sells, buys],
  };
}

const ESCAPED: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
const escaped = (text: string) => text.replace(/[&<>]/g, (sign) => ESCAPED[sign]);

const STYLE = `
body { max-width: 680px; margin: 32px auto 0; padding: 0 16px; font: 14px/1.6 sans-serif; color: #111; }
.head { display: flex; justify-content: space-between; gap: 16px; font-size: 12px; color: #777; }
h1 { font-size: 20px; text-align: center; text-transform: uppercase; }
.signatures { display: flex; gap: 40px; margin-top: 80px; }
.signatures div { flex: 1; border-top: 1px solid #999; padding-top: 4px; font-size: 12px; }
`;

/** The paper as a page of its own. Its capitals go by the language: "i" is "İ" in Azerbaijani. */
export function paperPage({ head, title, lines, bullets, after, signatures }: Paper, doc_no: string, language: string) {
  const all = (tag: string, texts: readonly string[]) =>
    texts.map((text) => `<${tag}>${escaped(text)}</${tag}>`).join('\n');
  return `<!DOCTYPE html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escaped(`${title} ${doc_no}`)}</title>
<style>${STYLE}</style>
</head>
<body>
<div class="head">${all('span', head)}</div>
<h1>${escaped(title)}</h1>
${all('p', lines)}
${bullets.length > 0 ? `<ul>\n${all('li', bullets)}\n</ul>` : ''}
${all('p', after)}
<div class="signatures">${all('div', signatures)}</div>
</body>
</html>
`;
}
