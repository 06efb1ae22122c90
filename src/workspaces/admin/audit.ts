import { api, type PageResult } from '@/core/api';
import { query } from '@/core/paths';

/** Who did what, and when. */
export type AuditEntry = {
  id: string;
  action: string;
  created_at: string;
  entity_type: string | null;
  entity_label: string | null;
  actor_name: string | null;
};

export const fetchAudit = (filter: { q?: string; limit?: number; offset?: number }) =>
  api<PageResult<AuditEntry>>(`/audit-log${query(filter)}`);
