import { keysOf, newKey } from '@/core/mergeRows';
import { joined } from '@/ui/format';
import type { Chosen } from '@/ui/listField';
import { amountOf, dec, isBadMoney, numberOf, sumMoney } from '@/ui/numbers';
import { orNull } from '@/ui/orNull';
import type { Expense, ExpenseInput, ExpenseMethod } from '../expenses';

export const VAT_RATES = ['0', '18'] as const;

/** An expense as it is typed; `null` stands for "none". */
export type ExpenseForm = {
  /** Empty until somebody picks one: then it is the day on which it is sent. */
  date: string;
  /** Undefined until something is chosen. */
  category: string | null | undefined;
  /** Without VAT. */
  amount: string;
  vat: (typeof VAT_RATES)[number];
  method: ExpenseMethod;
  /** The kassa or the bank account. */
  place: string | null;
  employee: string | null;
  supplier: Chosen | null;
  /** When one that is paid later is due. */
  due: string;
  invoice: string;
  memo: string;
  contract: string | null;
  /** Null: the category's one. */
  account: string | null;
  eqaime: string;
  campaign: string | null;
  ad: string;
};
/** A part of the amount. */
export type Share = {
  key: string;
  center: string | null;
  project: string | null;
  amount: string;
  text: string | null;
  campaign: string | null;
  ad: string;
};

export type FormProps = {
  form: ExpenseForm;
  set: (change: Partial<ExpenseForm>) => void;
  /** What is being changed. */
  draft: Expense | null;
};

export const newShare = (): Share => ({
  key: newKey(),
  center: null,
  project: null,
  amount: '',
  text: null,
  campaign: null,
  ad: '',
});

const NEW: ExpenseForm = {
  date: '',
  category: undefined,
  amount: '',
  vat: '0',
  method: 'cash',
  place: null,
  employee: null,
  supplier: null,
  due: '',
  invoice: '',
  memo: '',
  contract: null,
  account: null,
  eqaime: '',
  campaign: null,
  ad: '',
};
export const formOf = (doc: Expense | null): ExpenseForm =>
  doc
    ? {
        date: doc.doc_date,
        category: doc.category_id,
        amount: dec(doc.net_amount),
        vat: numberOf(doc.vat_rate) === 18 ? '18' : '0',
        method: doc.payment_method,
        place: doc.cash_location_id,
        employee: doc.employee_id,
        due: doc.due_date ?? '',
        supplier: doc.supplier_id ? { id: doc.supplier_id, name: doc.supplier_name } : null,
        invoice: doc.invoice_no ?? '',
        memo: doc.memo ?? '',
        contract: doc.contract_id,
        account: doc.account_id,
        eqaime: doc.eqaime_serial ?? '',
        campaign: doc.campaign_id,
        ad: doc.crm_ad_id ?? '',
      }
    : NEW;
export const sharesOf = (doc: Expense | null): Share[] => {
  const lines = doc?.lines ?? [];
  const keys = keysOf(lines, (line) => joined(line.cost_center_id, line.project_id));
  return lines.map((line, i) => ({
    key: keys[i],
    center: line.cost_center_id,
    project: line.project_id,
    amount: dec(line.amount),
    text: line.description,
    campaign: line.campaign_id,
    ad: line.crm_ad_id ?? '',
  }));
};

/** The typed amount without VAT; 0 for less than nothing. */
export const netOf = ({ amount }: Pick<Share, 'amount'>) => Math.max(0, amountOf(amount));
export const splitOf = (shares: readonly Share[]) => sumMoney(shares.map(netOf));
const isSplit = (net: number, shares: readonly Share[]) => shares.length === 0 || splitOf(shares) === net;

/** The code of what an expense still lacks before it can be posted. */
export function problemOf(form: ExpenseForm, shares: readonly Share[]) {
  const { method } = form;
  const net = netOf(form);
  if (!(net > 0)) return 'invalid_amount';
  if (method === 'ap' && !form.supplier) return 'supplier_required';
  if ((method === 'cash' || method === 'bank') && !form.place) return 'cash_location_required';
  if (method === 'accountable' && !form.employee) return 'employee_required';
  return isSplit(net, shares) ? null : 'split_mismatch';
}
/** Whether a share would be lost because it can't be read. */
export const hasBadShare = (shares: readonly Share[]) => isBadMoney(...shares.map(({ amount }) => amount));

export const shareAsSent = (share: Share) => ({
  cost_center_id: share.center,
  project_id: share.project,
  amount: netOf(share).toFixed(2),
  description: orNull(share.text),
  campaign_id: share.campaign,
  crm_ad_id: orNull(share.ad),
});

export function bodyOf(
  form: ExpenseForm,
  shares: readonly Share[],
  { tender = null, today, action }: Pick<ExpenseInput, 'action'> & { tender?: unknown; today: string },
): ExpenseInput {
  const { method, supplier } = form;
  return {
    doc_date: form.date || today,
    category_id: form.category ?? null,
    supplier_id: supplier?.id ?? null,
    payment_method: method,
    cash_location_id: method === 'cash' || method === 'bank' ? form.place : null,
    employee_id: method === 'accountable' ? form.employee : null,
    vat_rate: form.vat,
    net_amount: netOf(form).toFixed(2),
    invoice_no: orNull(form.invoice),
    due_date: method === 'ap' ? form.due || null : null,
    memo: orNull(form.memo),
    contract_id: supplier ? form.contract : null,
    account_id: form.account,
    tender,
    eqaime_serial: orNull(form.eqaime),
    campaign_id: form.campaign,
    crm_ad_id: orNull(form.ad),
    lines: shares.filter((share) => netOf(share) > 0).map(shareAsSent),
    action,
  };
}
