import type { Row } from '../kit';
import { makeAssets } from './assets';
import { makeDeposits } from './deposits';
import { makeLeave } from './leave';
import { makeLedger } from './ledger';
import { makeMoney } from './money';
import { makeStock } from './stock';

/**
 * The books that all workspaces share. Documents write into them, and whoever shows a debt, a balance or a quantity reads
 * it from them, so that every screen tells the same. How each is used stands at the head of its file.
 */
export type Books = ReturnType<typeof openBooks>;

export function openBooks(tables: Record<string, Row[]>) {
  const { customers, receivables, payments, suppliers, payables, supplierPayments } = tables;
  return {
    customers: makeLedger({
      party: 'customer',
      parties: customers,
      debts: receivables,
      payments,
      numbers: ['QF', 'OD'],
    }),
    suppliers: makeLedger({
      party: 'supplier',
      parties: suppliers,
      debts: payables,
      payments: supplierPayments,
      numbers: ['TB', 'TO'],
    }),
    money: makeMoney(tables),
    stock: makeStock(tables),
    deposits: makeDeposits(tables),
    assets: makeAssets(tables),
    leave: makeLeave(tables),
  };
}
