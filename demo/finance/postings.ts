import { accountId } from '../accounting/accounts';
import type { Company } from '../company';
import type { Row } from '../kit';

/** What moves money: the kind that lists tell, its name, and the account on the other side. */
const KINDS: Record<string, [kind: string, name: string, account: string]> = {
  opening: ['cash_adjustment', 'İlkin qalıq', '3030'],
  opened: ['cash_adjustment', 'İlkin qalıq', '3030'],
  sale: ['sale_tender', 'Satış', '1030'],
  refund: ['sale_refund', 'Satışın qaytarılması', '1030'],
  payment: ['customer_payment', 'Müştəri ödənişi', '1030'],
  delivery: ['customer_payment', 'Çatdırılma', '1030'],
  supplier_payment: ['supplier_payment', 'Təchizatçıya ödəniş', '2010'],
  correction: ['customer_payment', 'Ödənişin düzəlişi', '1030'],
  supplier_refund: ['supplier_refund', 'Təchizatçıdan qaytarma', '2010'],
  expense: ['cash_adjustment', 'Xərc', '721.9'],
  transfer: ['cash_adjustment', 'Köçürmə', '1010'],
  shift_close: ['cash_adjustment', 'Növbənin bağlanması', '1090'],
  courier_close: ['cash_adjustment', 'Kuryerin hesabatı', '1010'],
  count: ['cash_adjustment', 'Sayım fərqi', '731.2'],
  owner: ['cash_adjustment', 'Təsisçi', '1090'],
  salary: ['cash_adjustment', 'Əməkhaqqı', '721.1'],
  payroll_tax: ['cash_adjustment', 'Əməkhaqqı üzrə vergilər', '721.1'],
  rent: ['cash_adjustment', 'İcarə', '721.2'],
  transport: ['cash_adjustment', 'Nəqliyyat', '711.3'],
  office: ['cash_adjustment', 'Ofis xərci', '721.4'],
  guests: ['cash_adjustment', 'Təqdimat xərci', '711.7'],
  profit_tax: ['cash_adjustment', 'Mənfəət vergisi', '2062'],
};
const OTHER = ['cash_adjustment', 'Kassa əməliyyatı', '721.9'] as const;

/** The ledger's side of the book of money: which account a place posts to, and what a move is called there. */
export function postings({ tables, books }: Company) {
  const { moneyNodes } = tables;
  const { money } = books;
  const commonOf = (place: string) => {
    const node = moneyNodes.find((one) => one.id === place);
    return accountId((node ? node.kind !== 'bank' : money.accountOf(place) === 'cash') ? '1010' : '1020');
  };
  const accountOf = (place: string): Row => {
    const id = moneyNodes.find((one) => one.id === place)?.account_id ?? commonOf(place);
    return tables.accounts.find((one) => one.id === id) as Row;
  };
  const called = ({ code, name }: Row) => `${code} ${name}`;
  /** The account on the other side of money that comes from outside or leaves the company. */
  const outside = (move: Row) => tables.accounts.find((one) => one.code === (KINDS[move.kind] ?? OTHER)[2]) as Row;
  return {
    commonOf,
    accountOf,
    /** The places that share the account of this one. */
    sharing: (place: string) => money.places().filter((one) => accountOf(one) === accountOf(place)),
    kindOf: (move: Row) => (KINDS[move.kind] ?? OTHER)[0],
    nameOf: (move: Row) => (KINDS[move.kind] ?? OTHER)[1],
    /** The account on the other side of a move of `place`. */
    against(move: Row, place: string) {
      const other = move.from === place ? move.to : move.from;
      return called(other ? accountOf(other) : outside(move));
    },
    sidesOf: (move: Row) => ({
      debit: move.to ? accountOf(move.to) : outside(move),
      credit: move.from ? accountOf(move.from) : outside(move),
    }),
  };
}
