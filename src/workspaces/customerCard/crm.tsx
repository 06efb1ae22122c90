import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { i18n, textOf } from '@/i18n/i18n';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, fmtDateTime, joined, money } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT, type Tone, toneOf } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import {
  type Customer360,
  type CustomerActivity,
  type CustomerContract,
  type CustomerDeal,
  type CustomerLead,
  type CustomerProject,
  fetchCustomer360,
  KIND_ICON,
} from '@/workspaces/crm/customer';
import { type Open, useOpen } from '@/workspaces/customers/useOpen';
import { HEALTH_TINT } from '@/workspaces/projects/texts';
import { n } from './rules';

const SECTIONS = ['leads', 'activities', 'deals', 'contracts', 'projects'] as const;
type Section = (typeof SECTIONS)[number];

/** The sections that the company and the user have; none when there is nothing in any of them. */
export function sectionsOf(known: Customer360 | null): Section[] {
  const there = SECTIONS.filter((section) => known?.[section]);
  return there.some((section) => known?.[section]?.length) ? there : [];
}

const STAGE: Record<string, Tone> = { won: 'green', lost: 'red' };

type Line = { title?: string | null; sub: string; pill?: { label: string; tone: Tone; color?: string | null } };

/** What a row of each section says. */
export const LINES = {
  leads: (row: CustomerLead): Line => ({
    title: row.company || row.name,
    sub: joined(row.doc_no, row.owner_name, row.created_at && fmtDate(row.created_at)),
    pill: row.status ? { label: row.status, tone: 'grey', color: row.status_color } : undefined,
  }),
  deals: (row: CustomerDeal): Line => ({
    title: row.title,
    sub: joined(row.doc_no, n(row.mrr) > 0 && `${money(n(row.mrr))} / ${i18n.t('crm.deal.per.month')}`),
    pill: row.stage ? { label: row.stage, tone: STAGE[row.stage_kind ?? ''] ?? 'purple' } : undefined,
  }),
  contracts: (row: CustomerContract): Line => ({
    title: row.doc_no,
    sub: joined(
      row.start_date && fmtDate(row.start_date) + (row.end_date ? ` – ${fmtDate(row.end_date)}` : ''),
      `MRR ${money(n(row.mrr))}`,
    ),
    pill:
      n(row.overdue) > 0
        ? { label: `${i18n.t('crm.overdue')} ${money(n(row.overdue))}`, tone: 'red' }
        : { label: codeText('mobile.crm.contract_', row.status), tone: 'grey' },
  }),
  projects: (row: CustomerProject): Line => {
    const live = row.go_live_date || row.planned_go_live;
    return {
      title: row.name,
      sub: joined(row.doc_no, `${row.done}/${row.tasks}`, live && `${i18n.t('mobile.crm.go_live')}: ${fmtDate(live)}`),
      pill: { label: codeText('mobile.crm.health_', row.health), tone: toneOf(HEALTH_TINT, row.health) },
    };
  },
};

/** What the CRM and the projects know about the customer; nothing at all when they know nothing. */
export function CustomerCrm({ customerId }: { customerId: string }) {
  const { t } = useTranslation();
  const open = useOpen();
  const [chosen, setChosen] = useState<Section | null>(null);
  const { data } = useFresh(() => fetchCustomer360(customerId), { question: customerId, focus: false });
  const sections = sectionsOf(data);
  if (!data || sections.length === 0) return null;
  const section = chosen && sections.includes(chosen) ? chosen : sections[0];
  return (
    <>
      <SectionLabel>{t('mobile.crm.customer_block')}</SectionLabel>
      <ChipSet
        tabs
        scroll
        look="pill"
        options={sections}
        value={section}
        onChange={setChosen}
        labelOf={(one) => `${textOf(`mobile.crm.tab_${one}`)} ${data[one]?.length ?? 0}`}
      />
      <Panel gap={0}>
        {data[section]?.length === 0 && <Text style={kit.muted}>{t('mobile.crm.nothing_here')}</Text>}
        <Rows section={section} data={data} open={open} />
      </Panel>
    </>
  );
}

const CARDS: Partial<Record<Section, string>> = { leads: '/crm/lead/[id]', deals: '/crm/deal/[id]' };

function Rows({ section, data, open }: { section: Section; data: Customer360; open: Open }) {
  if (section === 'activities') {
    return data.activities?.map((row, i) => <ActivityRow key={row.id} row={row} first={i === 0} />);
  }
  const line = LINES[section] as (row: object) => Line;
  const card = CARDS[section];
  return data[section]?.map((row, i) => {
    const { title, sub, pill } = line(row);
    return (
      <InnerRow
        key={row.id}
        first={i === 0}
        title={title || '—'}
        sub={sub}
        right={card && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
        onPress={card ? () => open(card, { id: row.id }) : undefined}
      >
        {pill && <Pill {...pill} />}
      </InnerRow>
    );
  });
}

function ActivityRow({ row, first }: { row: CustomerActivity; first: boolean }) {
  const icon: IconName = KIND_ICON[row.kind as keyof typeof KIND_ICON] ?? 'note-text-outline';
  const when = row.status === 'open' ? row.due_at : row.done_at;
  return (
    <InnerRow
      first={first}
      lead={<Icon name={icon} size={22} color={row.status === 'done' ? TINT.green.fg : colors.textMuted} />}
      title={row.subject || '—'}
      sub={joined(
        fmtDateTime(when),
        row.call_result && codeText('crm.res.', row.call_result),
        row.outcome,
        row.owner_name,
      )}
    />
  );
}
