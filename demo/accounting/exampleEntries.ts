import { left } from '../books/ledger';
import type { Company } from '../company';
import { day, groups, now, past, type Row, round2, sum, uuid } from '../kit';
import { firstMonth } from '../tax/trade';
import { ledgerOf } from './ledger';

export const newEntry = (fields: Row): Row => ({
  entry_date: day(),
  memo: null,
  status: 'draft',
  ref_type: 'manual',
  ref_doc_no: null,
  reason: null,
  rejection_reason: null,
  errors: [],
  lines: [],
  created_by_name: null,
  created_at: now(),
  posted_by_name: null,
  posted_at: null,
  approved_by_name: null,
  reversal_of_id: null,
  reversed_by_id: null,
  ...fields,
});

/** What accountants have written by hand, and the balances from before. */
export function exampleEntries(company: Company): Row[] {
  const { tables, people } = company;
  const ledger = ledgerOf(company);
  const nameOf = (key: string) => people.find((one) => one.key === key)?.name;
  const by = nameOf('accountant');
  const accountOf = (code: string) => tables.accounts.find((one) => one.code === code) as Row;
  const posted = (days: number) => ({ status: 'posted', posted_by_name: by, posted_at: past(-days, '15:20') });

  const told = (days: number, [debit, credit]: [string, string], amount: number, more: object): Row => {
    const id = uuid(`manual entry ${days}`);
    return newEntry({
      id,
      doc_no: `MJ-${1020 - days}`,
      entry_date: day(-days),
      created_at: past(-days, '15:20'),
      created_by_name: by,
      lines: [ledger.line(accountOf(debit), id, 'debit', amount), ledger.line(accountOf(credit), id, 'credit', amount)],
      ...more,
    });
  };

  // What customers owe, what is owed to suppliers and the goods, as far as no document has told of them.
  const id = uuid('opening entry');
  const moved = ledger.moved();
  const first = `${firstMonth()}-01`;
  const parties = new Map([...tables.customers, ...tables.suppliers].map((one) => [one.id, one]));
  /** `balance` is what stands on an account today, by counterparty. */
  const opening = (code: string, balance: Map<string, number>) => {
    const known = moved.get(code) ?? new Map<string, number>();
    const own = [...new Set([...balance.keys(), ...known.keys()])].flatMap((party) => {
      const amount = round2((balance.get(party) ?? 0) - (known.get(party) ?? 0));
      const line = ledger.line(
        accountOf(code),
        `${id} ${code} ${party}`,
        amount > 0 ? 'debit' : 'credit',
        Math.abs(amount),
      );
      return amount === 0 ? [] : [ledger.withParty(line, parties.get(party))];
    });
    const total = sum(own, (line) => line.debit - line.credit);
    const side = total > 0 ? 'credit' : 'debit';
    return [...own, ledger.line(accountOf('3030'), `${id} ${code} 3030`, side, Math.abs(total))];
  };
  const byParty = (debts: readonly Row[], sign: 1 | -1) =>
    new Map(groups(debts, (one) => one.customer_id ?? one.supplier_id).map(([id, own]) => [id, sign * sum(own, left)]));
  const costs = new Map(tables.products.map((one) => [one.id, one.cost_price]));
  const goods = sum(tables.stock, (row) => row.qty_on_hand * costs.get(row.product_id));
  return [
    told(1, ['721.4', '2010'], 84.5, { memo: 'Ofis ləvazimatı', rejection_reason: 'Sənədi əlavə edin' }),
    told(2, ['1030', '3030'], 1200, {
      status: 'pending_approval',
      memo: 'İlkin qalığın düzəlişi',
      reason: 'Auditorun tapşırığı',
      created_by_name: nameOf('asset-accountant'), // who posts and approves needs no second person
    }),
    told(3, ['721.6', '2010'], 310, {
      status: 'posting_error',
      memo: 'Soyuducunun təmiri',
      errors: [{ code: 'period_hard_closed', message: 'Ay bağlıdır', line: 1, account_code: '721.6' }],
    }),
    told(4, ['721.4', '2070'], 56.3, { memo: 'Rabitə xərci', ...posted(4) }),
    told(12, ['731.2', '205'], 42.1, { memo: 'Mal itkisi', ...posted(12) }),
    newEntry({
      id,
      doc_no: 'MJ-1001',
      entry_date: first,
      created_at: `${first}T00:00:00.000Z`,
      ...posted(365),
      memo: 'İlkin qalıqlar',
      ref_type: 'opening_stock',
      lines: [
        ...opening('1030', byParty(tables.receivables, 1)),
        ...opening('2010', byParty(tables.payables, -1)),
        ...opening('205', new Map([['', goods]])),
      ],
    }),
  ];
}
