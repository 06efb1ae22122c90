import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import type { ChannelRow } from '../channels';

export const kindText = (kind: string) =>
  kind === 'whatsapp' ? i18n.t('mobile.crm2.intake3.k_whatsapp') : codeText('crm.intake.k_', kind);

/** "In turn: Aynur, Tural"; the rule alone where it names nobody. */
export function ownersText({ owner_mode, owner_names }: Pick<ChannelRow, 'owner_mode' | 'owner_names'>) {
  const names = (owner_names ?? []).filter(Boolean).join(', ');
  const rule = codeText('crm.intake.om_', owner_mode);
  return names ? `${rule}: ${names}` : rule;
}

const MOST = 4;
/** The first fields of what came in that say something. */
export const payloadText = (payload: Record<string, unknown> | null | undefined) =>
  Object.entries(payload ?? {})
    .filter(([, value]) => value)
    .slice(0, MOST)
    .map(([name, value]) => `${name}: ${typeof value === 'object' ? JSON.stringify(value) : value}`)
    .join(' · ');
