import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined, money, serverQty } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { ActivityRow } from '@/workspaces/crm/activity/activityRow';
import { eventText } from '@/workspaces/crm/deal/event';
import { OffersPanel } from '@/workspaces/crm/deal/offersPanel';
import { StagePill } from '@/workspaces/crm/deal/stagePill';
import { DealTotals } from '@/workspaces/crm/deal/totals';
import { isClosed } from '@/workspaces/crm/dealStates';
import { fetchDeal } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { History } from '@/workspaces/crm/history';
import type { CrmDeal } from '@/workspaces/crm/records';

export default function CrmDealCard() {
  const { id } = useParams<{ id: string }>();
  return <DealCard key={id} id={id} />;
}

/** A deal: where it stands, what it sells, its offers, what is done for it and all that has happened. */
function DealCard({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const record = useRecord(() => fetchDeal(id), {
    errorText: crmErr,
    terms: ({ offers }) => offers.map(({ id, status, total }) => [id, status, total]),
  });
  const { data } = record;
  const open = (page: string) => router.navigate(`/crm/deal/${encodeURIComponent(id)}/${page}`);
  useHeader({
    title: data?.doc_no ?? '',
    headerRight: () =>
      data && <HeaderSquare icon="pencil-outline" label={t('common.edit')} onPress={() => open('edit')} />,
  });
  return (
    <RecordPage record={record}>
      {(deal) => {
        const { totals, lines, offers, activities, events, lead_id } = deal;
        return (
          <>
            <Facts deal={deal} />
            <DealTotals month={totals.mrr} once={totals.one_off} year={totals.first_year} />
            <Button
              leads
              icon="arrow-right-bold-outline"
              label={t('mobile.crm.move_stage')}
              onPress={() => open('stage')}
            />
            <View style={kit.row}>
              <Button
                leads
                look="soft"
                icon={isClosed(deal) ? 'format-list-bulleted' : 'playlist-edit'}
                label={t('crm.deal.lines')}
                onPress={() => open('lines')}
                style={kit.fill}
              />
              {deal.is_open && lines.length > 0 && (
                <Button
                  leads
                  look="soft"
                  icon="file-document-outline"
                  label={t('crm.deal.make_offer')}
                  onPress={() => open('offer')}
                  style={kit.fill}
                />
              )}
            </View>
            <SectionLabel>{t('crm.deal.lines')}</SectionLabel>
            <Panel gap={0}>
              {lines.length === 0 && <Text style={kit.muted}>{t('crm.deal.no_lines')}</Text>}
              {lines.map((line, i) => (
                <InnerRow
                  key={line.id}
                  first={i === 0}
                  title={line.name}
                  sub={joined(
                    codeText('crm.deal.kind.', line.kind),
                    amountOf(line),
                    codeText('crm.deal.per.', line.cycle),
                  )}
                  value={money(line.amount)}
                />
              ))}
            </Panel>
            {offers.length > 0 && <OffersPanel offers={offers} record={record} deal={id} />}
            <View style={kit.row}>
              <View style={kit.fill}>
                <SectionLabel>
                  {joined(
                    t('crm.deal.activities'),
                    String(activities.filter(({ status }) => status === 'open').length),
                  )}
                </SectionLabel>
              </View>
              <Button
                leads
                size="s"
                look="soft"
                icon="plus"
                label={t('crm.deal.add_activity')}
                onPress={() =>
                  router.navigate({
                    pathname: '/crm/activity/new',
                    params: { deal: id, ...(lead_id && { lead: lead_id }) },
                  })
                }
              />
            </View>
            {activities.length > 0 && (
              <Panel gap={0}>
                {activities.map((one, i) => (
                  <ActivityRow key={one.id} activity={one} first={i === 0} showLead={false} />
                ))}
              </Panel>
            )}
            <History title={t('crm.deal.history')} events={events} textOf={eventText} />
          </>
        );
      }}
    </RecordPage>
  );
}

/** "2.5 × shop"; the unit alone for one. */
function amountOf({ qty, unit }: CrmDeal['lines'][number]) {
  if (numberOf(qty) === 1) return unit;
  return [`${serverQty(qty)} ×`, unit].filter(Boolean).join(' ');
}

function Facts({ deal }: { deal: CrmDeal }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { lead_id, owner_name, expected_close, won_at, lost_reason } = deal;
  return (
    <Panel title={deal.title} gap={6}>
      {lead_id && (
        <Tap role="link" onPress={() => router.navigate({ pathname: '/crm/lead/[id]', params: { id: lead_id } })}>
          <Text style={kit.link}>{`${joined(deal.lead_doc_no, deal.lead_name)} ›`}</Text>
        </Tap>
      )}
      {deal.customer_name && <Text style={kit.text}>{deal.customer_name}</Text>}
      <StagePill deal={deal} />
      <Text style={kit.muted}>
        {joined(
          t('crm.deal.since', { date: fmtDate(deal.stage_changed_at) }),
          owner_name && `${t('crm.owner')}: ${owner_name}`,
        )}
      </Text>
      {expected_close && (
        <Text style={deal.overdue_close ? kit.error : kit.muted}>
          {`${t('crm.deal.expected_close')}: ${fmtDate(expected_close)}`}
        </Text>
      )}
      {won_at && (
        <Text style={[kit.muted, { color: TINT.green.fg }]}>{t('crm.deal.won_info', { date: fmtDate(won_at) })}</Text>
      )}
      {lost_reason && (
        <Text style={kit.error}>
          {t('crm.deal.lost_info', { reason: [lost_reason, deal.lost_note].filter(Boolean).join(': ') })}
        </Text>
      )}
    </Panel>
  );
}
