import { api } from '@/core/api';
import { pathId, query } from '@/core/paths';

// The files by which the tax office gets the invoices.

export type EqfKind = { kod: string; label: string };
export const USUAL_KIND = 'QAIME_1';
/** The invoice for money paid ahead. */
export const ADVANCE = 'QAIME_AA';
export const fetchEqfKods = () => api<EqfKind[]>('/eqf/kods');

/** What an order still lacks for its invoice. */
export type EqfCheck = { ready: boolean; issues: { message: string }[] };
export const fetchEqfCheck = (orderId: string) => api<EqfCheck>(`/eqf/sales-orders/${pathId(orderId)}/check`);

type Invoice = {
  kod: string;
  /** Series and number of the invoice that this one corrects. */
  ds?: string;
  dn?: string;
  /** The kind of an advance: "5" or "6". */
  sebeb?: string;
};
export const eqfXmlPath = (orderId: string, { kod, ds, dn, sebeb }: Invoice) =>
  `/eqf/sales-orders/${pathId(orderId)}.xml${query({ kod, ds, dn, sebeb })}`;
export const eqfBatchPath = (params: { date_from?: string; date_to?: string; kod: string }) =>
  `/eqf/export.zip${query(params)}`;
