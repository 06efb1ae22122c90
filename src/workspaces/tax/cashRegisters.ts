import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

/** What a cash register has sold in a month, by the books and by its own receipts. */
export type NkaRow = {
  register_id: string;
  name: string;
  nka_serial: string | null;
  tarquen: Amount;
  /** Null until somebody has told it. */
  nka: Amount | null;
  difference: Amount | null;
};
const PATH = '/tax/nka';
/** `period`: a month. */
export const nkaPath = (period: string) => PATH + query({ period });
export const fetchNka = async (period: string) => (await api<{ rows: NkaRow[] }>(nkaPath(period))).rows;

/** `amount`: with a point. Sent again it says the same. */
export const putNkaReceipt = (receipt: { register_id: string; period: string; amount: string }) =>
  put<void>(`${PATH}/receipts`, receipt);

/** `unknown_registers`: names in the file that are no register of the company's. */
export type NkaUploadResult = { rows: number; unknown_registers: string[] };
/** For a file of receipts. */
export const nkaUploadPath = (period: string) => `${PATH}/upload${query({ period })}`;

// ---------------------------------------------------------------- the registers themselves

export type NkaRegister = {
  id: string;
  name: string;
  nka_serial: string | null;
  location_id: string | null;
  active: boolean;
};
const REGISTERS = `${PATH}/registers`;
const one = (id: string) => `${REGISTERS}/${pathId(id)}`;
export const fetchNkaRegister = (id: string, signal?: AbortSignal) => api<NkaRegister>(one(id), { signal });

type RegisterBody = Omit<NkaRegister, 'id'>;
const createRegister = createsRecord({
  kind: 'cash_register',
  // The only list of them is that of a month.
  of: ({ period }: RegisterBody & { period: string }) => period,
  list: async (period, signal) =>
    (await api<{ rows: NkaRow[] }>(nkaPath(period), { signal })).rows.map(({ register_id, name, nka_serial }) => ({
      id: register_id,
      name,
      nka_serial,
    })),
  same: sameFields,
  send: ({ period: _, ...body }, signal) => post<unknown>(REGISTERS, body, { signal }),
});
/** Without an id a new one, which then shows in the list of the `period`. */
export const saveNkaRegister = savesRecord(createRegister, (id, { period: _, ...body }) => put<unknown>(one(id), body));
