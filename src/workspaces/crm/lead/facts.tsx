import { useTranslation } from 'react-i18next';
import { joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import type { CrmLead } from '../records';

const CONTACT = ['phone', 'whatsapp', 'email', 'city', 'voen', 'source'] as const;
const NEED = ['product', 'modules', 'users_count', 'branches_count', 'budget', 'note'] as const;

/** What is known of a lead; nothing for what is not. */
function FactsPanel({ of, names }: { of: Partial<Record<string, string>>; names: typeof CONTACT | typeof NEED }) {
  const { t } = useTranslation();
  if (!names.some((name) => of[name])) return null;
  return (
    <Panel gap={8}>
      {names.map((name) => (
        <Pair key={name} stacked none="hide" label={t(`crm.f.${name}`)} value={of[name]} />
      ))}
    </Panel>
  );
}

/** How to reach somebody, where he came from, what he needs. */
export function LeadFacts({ lead }: { lead: CrmLead }) {
  const { t } = useTranslation();
  const text = (value: unknown) => (value === null || value === undefined ? '' : String(value));
  const known = Object.fromEntries([...CONTACT, ...NEED].map((name) => [name, text(lead[name as keyof CrmLead])]));
  const facts: Record<string, string> = {
    ...known,
    source: joined(lead.source_name, lead.campaign),
    budget: numberOf(lead.budget) > 0 ? money(lead.budget) : '',
  };
  return (
    <>
      <SectionLabel>{t('crm.sec_contact')}</SectionLabel>
      <FactsPanel of={facts} names={CONTACT} />
      {NEED.some((name) => facts[name]) && <SectionLabel>{t('crm.sec_need')}</SectionLabel>}
      <FactsPanel of={facts} names={NEED} />
    </>
  );
}
