import { api, put } from '@/core/api';

export const FISCAL_MODES = ['disabled', 'local_mock', 'external'] as const;

/** How sales reach the fiscal device. The gateway's key is only ever sent. */
export type FiscalConfig = {
  mode: (typeof FISCAL_MODES)[number];
  terminal_id: string | null;
  api_url: string | null;
  block_on_failure: boolean;
  updated_at?: string | null;
};
/** Without a key the stored one stays. */
export type FiscalInput = Omit<FiscalConfig, 'updated_at'> & { api_key: string | null };

const PATH = '/sales/fiscal/config';
export const fetchFiscalConfig = () => api<FiscalConfig>(PATH);
export const saveFiscalConfig = (body: FiscalInput) => put<FiscalConfig>(PATH, body);
