import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

export type DeclarationsSummary = {
  /** Which of them the company follows. */
  enabled: Partial<Record<'property_tax' | 'land_tax' | 'excise' | 'road_tax' | 'mining_tax', boolean>>;
  property: {
    by_location: { location: string; start: Amount; end: Amount; average: Amount }[];
    exempt: { start: Amount; end: Amount; average: Amount };
    /** Per cent. */
    rate: Amount | null;
    annual_tax: Amount;
    advances: { period: string; due: string | null; amount: Amount; status: string }[];
  };
  land: {
    plots: {
      id: string;
      name: string;
      area_m2: Amount;
      purpose: string;
      region: string;
      exempt: boolean;
      tax: Amount;
    }[];
    total: Amount;
    payments: { due: string | null; amount: Amount }[];
  };
  excise: {
    period: string;
    rows: { excise_code: string; qty: Amount; rate_per_unit: Amount | null; tax: Amount | null }[];
    total: Amount;
  };
};
/** Property and land of a year, and the excise of a month. */
export const declarationsPath = (year: number, month: string) => `/tax/declarations${query({ year, period: month })}`;
export const fetchDeclarations = (year: number, month: string) =>
  api<DeclarationsSummary>(declarationsPath(year, month));
