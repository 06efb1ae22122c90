import type { Company } from '../company';
import { day, round2, sum } from '../kit';
import { dayIn, monthAt, monthsOf, quarterOf, shiftMonth } from './periods';
import { rateOf } from './settings';
import { pastMonths, turnoverOf } from './trade';

const share = (part: number) => (month: string) => round2(turnoverOf(month) * part);
export const salaryOf = share(0.11);
export const rentOf = share(0.04);
/** Services from abroad. */
export const abroadOf = share(0.008);
const [transportOf, officeOf, guestsOf] = [0.02, 0.01, 0.006].map(share);
const [buyersOf, suppliersOf] = [0.93, 0.72].map(share);

/** What is paid to the state with a month's salaries. */
const socialOf = (month: string) => round2(salaryOf(month) * 0.22);
const incomeTaxOf = (month: string) => round2(salaryOf(month) * 0.08);
/** What is paid ahead of the profit tax after a quarter: a part of its sales. */
export const advanceOf = (tables: Company['tables'], quarter: string) =>
  round2((sum(monthsOf(quarter), turnoverOf) * Number(rateOf(tables, 'profit_advance')?.rate ?? 0)) / 100);

/** What has come in and gone out month by month, before the documents of the last weeks begin. */
export function moneyHistory({ tables, books }: Company) {
  const { money } = books;
  const bank = money.bank();
  const said = (month: string, n: number) => `${dayIn(month, n)}T08:30:00.000Z`;
  const pay = (kind: string, title: string, amount: number, month: string, n: number) => {
    if (dayIn(month, n) < day(-30)) money.move({ from: bank, amount, kind, title, created_at: said(month, n) });
  };
  money.tell(() => {
    for (const month of pastMonths().filter((one) => one < monthAt(0))) {
      const buyers = { kind: 'payment', title: 'Topdan alıcılar', created_at: said(month, 24) };
      money.move({ to: bank, amount: buyersOf(month), ...buyers });
      const suppliers = { kind: 'supplier_payment', title: 'Təchizatçılar', created_at: said(month, 25) };
      money.move({ from: bank, amount: suppliersOf(month), ...suppliers });
      pay('salary', 'Əməkhaqqı', salaryOf(month), month, 27);
      pay('rent', 'Anbarın icarəsi', rentOf(month), month, 5);
      pay('transport', 'Yanacaq və daşınma', transportOf(month), month, 18);
      pay('office', 'Rabitə və kommunal', officeOf(month), month, 12);
      pay('guests', 'Təqdimat xərcləri', round2(guestsOf(month) + abroadOf(month)), month, 20);
      const next = shiftMonth(month, 1);
      pay('payroll_tax', 'Sosial ayırmalar', socialOf(month), next, 14);
      pay('payroll_tax', 'Əməkhaqqından gəlir vergisi', incomeTaxOf(month), next, 14);
      if (Number(month.slice(5)) % 3 === 0)
        pay('profit_tax', 'Mənfəət vergisinin cari ödənişi', advanceOf(tables, quarterOf(month)), next, 13);
    }
  });
}
