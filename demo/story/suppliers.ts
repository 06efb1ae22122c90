/*
 * Makes the suppliers, the employees and the debts to suppliers, with ids, numbers and amounts
 * derived from a row's position in its list. The two makers return plain rows, while
 * `oweSuppliers` needs the opened books and writes debts and payments through their supplier
 * ledger.
 */
import type { Books } from '../books/books';
import { at, day, dec, type Row, uuid } from '../kit';
import { COMPANY, PEOPLE } from '../people';
import { someone } from './names';

/**
 * Order matters: the fourth name gets the advance, the eighth is inactive.
 */
const SUPPLIERS =
  'Abşeron Süd Zavodu,Şirvan Un Kombinatı,Göyçay Şirə,Lənkəran Çay,Xəzər Logistika,Gəncə Konserv,Mərmərə Təmizlik,Köhnə Tədarük MMC'.split(
    ',',
  );
export const makeSuppliers = () =>
  SUPPLIERS.map(
    (name, i): Row => ({
      id: uuid(`supplier ${i}`),
      doc_no: `T-${1001 + i}`,
      name,
      contact_person: someone(i + 40),
      phone: `+99412${4_010_000 + i * 371}`,
      voen: String(1_300_000_011 + i * 7919),
      payment_terms: ['cash', 'credit', '7_days', '15_days', '30_days'][i % 5],
      active: i !== 7,
      status: i === 7 ? 'inactive' : 'active',
    }),
  );

const TITLES = ['Anbardar', 'Sürücü', 'Satıcı', 'Mexanik', 'Ofisiant', 'Aşpaz', 'Operator', 'Texnik'];
export const makeEmployees = () => {
  const users = PEOPLE.filter((p) => p.name && p.company === COMPANY && !p.outside);
  // Users come first so that `users[i]` matches the name at `i`; past them it is undefined and the
  // fallbacks apply. The 16 added names also make sure that the last employee, who is terminated,
  // is not a user.
  const names = [...users.map((p) => p.name as string), ...Array.from({ length: 16 }, (_, i) => someone(i + 60))];
  return names.map((name, i): Row => {
    const [first_name, last_name] = name.split(' ');
    return {
      id: uuid(`employee ${i}`),
      employee_no: String(101 + i),
      name,
      first_name,
      last_name,
      phone: users[i]?.phone ?? `+99455${3_000_000 + i * 7013}`,
      user_id: users[i]?.id ?? null,
      role_title: users[i]?.title ?? TITLES[i % TITLES.length],
      employment_type: 'PERMANENT',
      employment_status: i === names.length - 1 ? 'TERMINATED' : 'ACTIVE',
      hired_at: day(-200 - i * 61),
      active: i !== names.length - 1,
    };
  });
};

/** What the company owes for its last deliveries; it has paid one supplier ahead. */
export function oweSuppliers({ suppliers: ledger }: Books, suppliers: Row[]) {
  for (const [i, supplier] of suppliers.entries()) {
    // Suppliers get 1, 2, 3 and 0 debts in turn, so the fourth, paid ahead below, owes nothing.
    // The one at index 2 has debts 10, 27 and 44 days old, due in 10 days, 7 days ago and 24 days
    // ago.
    for (let n = 0; n < (i + 1) % 4; n++) {
      const age = 4 + i * 3 + n * 17;
      const debt = ledger.owe(supplier, {
        id: uuid(`payable ${i}.${n}`),
        date: day(-age),
        due_date: day(20 - age),
        amount: dec(420.6 + i * 187 + n * 95),
      });
      // Only a second debt gets a payment, 200 six days after it arose. The smallest such debt is
      // 702.6, so a rest stays open.
      if (n !== 1) continue;
      const paid = { id: uuid(`supplier payment ${i}`), created_at: at(-age + 6, '11:00'), method: 'transfer' };
      ledger.pay(ledger.receive(supplier, 200, paid), [{ debt_id: debt.id, amount: 200 }]);
    }
  }
  const ahead = { id: uuid('supplier advance'), created_at: at(-9, '10:20'), method: 'transfer' };
  ledger.receive(suppliers[3], 350, ahead);
}
