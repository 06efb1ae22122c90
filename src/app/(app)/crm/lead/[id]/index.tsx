import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { smsUrl, waUrl } from '@/core/phone';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { SelectField, withOwn } from '@/ui/picker';
import { RecordPage } from '@/ui/recordPage';
import { ListRow, SectionLabel } from '@/ui/rows';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useLink } from '@/ui/useLink';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { ActivityRow } from '@/workspaces/crm/activity/activityRow';
import { startCall } from '@/workspaces/crm/callTracker';
import { DealRow } from '@/workspaces/crm/deal/dealRow';
import { fetchDeals } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { History } from '@/workspaces/crm/history';
import { DuplicatesPanel } from '@/workspaces/crm/lead/duplicates';
import { eventText } from '@/workspaces/crm/lead/event';
import { LeadFacts } from '@/workspaces/crm/lead/facts';
import { LeadHead } from '@/workspaces/crm/lead/head';
import { fetchLead, markMaterialSent, mergeLead, setLeadOwner } from '@/workspaces/crm/leads';
import type { CrmActivity, CrmLead, Duplicates, ListedDeal } from '@/workspaces/crm/records';
import { crmMeta } from '@/workspaces/crm/setup';

type Shown = CrmLead & { deals: ListedDeal[] };

async function load(id: string): Promise<Shown> {
  const deals = fetchDeals({ lead_id: id, state: 'all' }).then(
    ({ items }) => items,
    () => [],
  );
  return { ...(await fetchLead(id)), deals: await deals };
}

export default function CrmLeadCard() {
  const { id } = useParams<{ id: string }>();
  return <LeadCard key={id} id={id} />;
}

/** A lead: how to reach it, what is planned and done for it, and the ways to move it on. */
function LeadCard({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const link = useLink();
  const meta = useShared(crmMeta, { focus: true }).data;
  const record = useRecord(() => load(id), {
    errorText: crmErr,
    terms: ({ owner_id, merged_into_id, duplicates }, action) =>
      action === 'owner'
        ? owner_id
        : action === 'merge'
          ? [merged_into_id, new Set(duplicates.leads.map(({ id }) => id))]
          : undefined,
  });
  const { data } = record;
  const open = (page: string) => router.navigate(`/crm/lead/${encodeURIComponent(id)}/${page}`);
  useHeader({
    title: data?.doc_no ?? '',
    headerRight: () =>
      data &&
      !data.merged_into_id && (
        <HeaderSquare icon="pencil-outline" label={t('common.edit')} onPress={() => open('edit')} />
      ),
  });
  const merge = async (other: Duplicates['leads'][number]) => {
    const message = `${other.doc_no}: ${t('crm.merge_hint')}`;
    if (await ask({ title: t('crm.merge_title'), message, yes: t('crm.merge_do'), danger: true }))
      await record.act('merge', () => mergeLead(id, other));
  };
  return (
    <RecordPage record={record}>
      {(lead) => {
        const { merged_into, duplicates, customer, deals } = lead;
        const merged = !!lead.merged_into_id;
        const past = lead.activities.filter(({ status }) => status !== 'open');
        return (
          <>
            <LeadHead
              lead={lead}
              sending={record.busy === 'material'}
              onSent={() => record.act('material', () => markMaterialSent(id))}
            />
            {merged_into && (
              <Notice
                tone="orange"
                icon="call-merge"
                text={t('crm.merged_into', { doc: merged_into.doc_no })}
                onPress={() => router.navigate({ pathname: '/crm/lead/[id]', params: { id: merged_into.id } })}
              />
            )}
            {meta?.can_assign && !merged && (
              <SelectField
                captioned
                title={t('crm.owner')}
                icon="account-tie-outline"
                disabled={record.busy !== null}
                options={[
                  { id: null, label: t('crm.no_owner') },
                  ...withOwn(
                    meta.users.map((user) => ({ id: user.id, label: user.name })),
                    lead.owner_id,
                    lead.owner_name,
                  ),
                ]}
                selectedId={lead.owner_id ?? null}
                onSelect={(owner) => {
                  if (owner !== (lead.owner_id ?? null)) record.act('owner', () => setLeadOwner(id, owner));
                }}
              />
            )}
            <Contact lead={lead} />
            <Ways lead={lead} merged={merged} open={open} />
            {customer && (
              <ListRow
                icon="account-check-outline"
                tint="green"
                title={t('crm.converted', { name: customer.name })}
                subtitle={customer.doc_no}
                onPress={link({ pathname: '/manage/customers/[id]', params: { id: customer.id } })}
              />
            )}
            {duplicates.leads.length + duplicates.customers.length > 0 && (
              <DuplicatesPanel
                of={duplicates}
                hint={!merged && duplicates.leads.length > 0 ? t('crm.merge_hint') : undefined}
                action={(other) =>
                  !merged && <Button size="s" look="soft" label={t('crm.merge_do')} onPress={() => merge(other)} />
                }
              />
            )}
            <Planned lead={lead} />
            {deals.length > 0 && (
              <>
                <SectionLabel>{t('crm.deal.title')}</SectionLabel>
                {deals.map((deal) => (
                  <DealRow key={deal.id} deal={deal} />
                ))}
              </>
            )}
            <LeadFacts lead={lead} />
            {past.length > 0 && (
              <>
                <SectionLabel>{joined(t('crm.acts_done'), String(past.length))}</SectionLabel>
                <Panel gap={0}>
                  {past.map((one, i) => (
                    <ActivityRow key={one.id} past activity={one} first={i === 0} showLead={false} />
                  ))}
                </Panel>
              </>
            )}
            <History title={t('crm.history')} events={lead.events} textOf={eventText} />
          </>
        );
      }}
    </RecordPage>
  );
}

const openOf = ({ activities }: CrmLead) => activities.filter(({ status }) => status === 'open');

/** Calls and messages. A call is the only one that is planned, if there is just one. */
function Contact({ lead }: { lead: CrmLead }) {
  const { t } = useTranslation();
  const { id, phone, whatsapp } = lead;
  const chat = whatsapp || phone;
  const calls = openOf(lead).filter(({ kind }) => kind === 'call');
  if (!chat) return null;
  return (
    <>
      {phone && (
        <Button
          leads
          icon="phone"
          label={t('mobile.crm.call')}
          onPress={() => startCall(phone, id, calls.length === 1 ? calls[0].id : null)}
        />
      )}
      <View style={kit.row}>
        <Button
          leads
          look="soft"
          tone="green"
          icon="whatsapp"
          label="WhatsApp"
          onPress={() => openLink(waUrl(chat))}
          style={kit.fill}
        />
        {phone && (
          <Button
            leads
            look="soft"
            icon="message-text-outline"
            label="SMS"
            onPress={() => openLink(smsUrl(phone))}
            style={kit.fill}
          />
        )}
      </View>
    </>
  );
}

type WaysProps = { lead: CrmLead; merged: boolean; open: (page: string) => void };

/** What moves a lead on. */
function Ways({ lead, merged, open }: WaysProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const way = { leads: true, look: 'soft', style: kit.fill } as const;
  const of = { lead: lead.id };
  return (
    <>
      {!merged && (
        <View style={kit.row}>
          {(lead.is_open || lead.status?.kind !== 'won') && (
            <Button {...way} icon="swap-horizontal" label={t('crm.change_status')} onPress={() => open('status')} />
          )}
          <Button
            {...way}
            icon="calendar-plus"
            label={t('crm.log_title')}
            onPress={() => router.navigate({ pathname: '/crm/activity/new', params: of })}
          />
        </View>
      )}
      {lead.is_open && (
        <Button
          {...way}
          style={undefined}
          icon="file-document-edit-outline"
          label={t('crm.offer2.button')}
          onPress={() => open('offer')}
        />
      )}
      {!merged && (
        <View style={kit.row}>
          <Button
            {...way}
            icon="handshake-outline"
            label={t('crm.deal.from_lead')}
            onPress={() => router.navigate({ pathname: '/crm/deal/new', params: of })}
          />
          {!lead.customer && (
            <Button
              {...way}
              icon="account-convert-outline"
              label={t('crm.convert_do')}
              onPress={() => open('convert')}
            />
          )}
        </View>
      )}
      <Button
        leads
        look="line"
        icon="phone-log-outline"
        label={t('mobile.crm.log_call')}
        onPress={() => router.navigate({ pathname: '/crm/call-result', params: of })}
      />
    </>
  );
}

/** The next steps. A planned call is made from its row. */
function Planned({ lead }: { lead: CrmLead }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, phone } = lead;
  const planned = openOf(lead);
  const callOf = ({ kind, id: activity }: CrmActivity) =>
    kind === 'call' && phone ? () => startCall(phone, id, activity) : undefined;
  const result = (activity: string) =>
    router.navigate({ pathname: '/crm/activity/[id]/result', params: { id: activity } });
  return (
    <>
      <SectionLabel>{joined(t('crm.acts_open'), String(planned.length))}</SectionLabel>
      <Panel gap={0}>
        {planned.length === 0 && <Text style={kit.muted}>{t('crm.no_next')}</Text>}
        {planned.map((one, i) => {
          const call = callOf(one);
          return (
            <ActivityRow
              key={one.id}
              activity={one}
              first={i === 0}
              showLead={false}
              onPress={call && !one.needs_result ? call : () => result(one.id)}
              onCall={call}
            />
          );
        })}
      </Panel>
    </>
  );
}
