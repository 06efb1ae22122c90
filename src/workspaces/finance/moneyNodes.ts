import { api } from '@/core/api';

/** A place where money is held. */
export type MoneyNode = { id: string; name: string; kind: string; active: boolean; currency_code: string };

/** All of them, also those that are no longer used. */
export const fetchMoneyNodes = () => api<MoneyNode[]>('/finance/money-nodes');
