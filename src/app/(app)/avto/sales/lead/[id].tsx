import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDateTime, joined, money, NONE } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { type AvtoLead, fetchLead, leadStage } from '@/workspaces/avto/leads';
import { ContactButtons } from '@/workspaces/avto/sale/contact';
import { LeadPill } from '@/workspaces/avto/sale/leadRow';
import { budgetText, leadName, wantedCar } from '@/workspaces/avto/sale/leadTexts';
import { type LeadRecord, LostBox, NextStepBox, NotesBox } from '@/workspaces/avto/sale/leadWork';
import { DEAL_TONE, isOpenDeal, isOpenLead, TD_TONE } from '@/workspaces/avto/salesKit';

const EVENTS = 20; // of a longer history the newest

export default function LeadCard() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

function Card({ id }: { id: string }) {
  const record = useRecord(() => fetchLead(id), {
    errorText: avtoErr,
    // Notes are added to whatever is there.
    terms: ({ stage, next_action, next_action_at }, action) => ({ stage, next: [next_action, next_action_at] })[action],
  });
  useHeader({ title: record.data ? leadName(record.data) : '' });
  return <RecordPage record={record}>{(lead) => <Loaded lead={lead} record={record} />}</RecordPage>;
}

function Loaded({ lead, record }: { lead: AvtoLead; record: LeadRecord }) {
  const { t } = useTranslation();
  const isOpen = isOpenLead(lead.stage);
  return (
    <>
      <Head lead={lead} record={record} />
      {isOpen && (
        <>
          <NextStepBox lead={lead} record={record} />
          <NotesBox lead={lead} record={record} />
          <Roads lead={lead} />
          {lead.stage !== 'deposit' && <LostBox lead={lead} record={record} />}
        </>
      )}
      {lead.stage === 'lost' && (
        <Button
          label={t('salesA.reopen')}
          busy={record.busy === 'stage'}
          onPress={() => record.act('stage', () => leadStage(lead.id, 'contact'))}
        />
      )}
      <Past lead={lead} />
    </>
  );
}

function Head({ lead, record }: { lead: AvtoLead; record: LeadRecord }) {
  const { t } = useTranslation();
  const { customer, vehicle, stage, source, assigned, trade_in_note, lost_reason, lost_note } = lead;
  const phone = customer?.phone;
  return (
    <>
      <Panel>
        <Text style={kit.heading}>{leadName(lead)}</Text>
        <LeadPill stage={stage} />
        <Text style={kit.muted}>{joined(phone, codeText('salesA.src_', source), assigned?.name)}</Text>
        {phone && (
          // Beside any other action of the card: the call has taken place.
          <ContactButtons
            lead={lead.id}
            phone={phone}
            onNoted={() => {
              record.refuse(null); // why the last one was not noted
              record.reload();
            }}
            onFailed={(e) => record.refuse(avtoErr(e))}
          />
        )}
      </Panel>
      <Panel gap={4}>
        <Text style={kit.title}>{wantedCar(lead) || NONE}</Text>
        {vehicle?.list_price != null && <Text style={kit.amount}>{money(vehicle.list_price)}</Text>}
        <Text style={kit.muted}>
          {joined(budgetText(t, lead), trade_in_note && `${t('salesA.trade_in')}: ${trade_in_note}`) || NONE}
        </Text>
        {stage === 'lost' && (
          <Text style={kit.error}>
            {`${t('salesA.st_lost')}: ${joined(lost_reason && codeText('salesA.lr_', lost_reason), lost_note)}`}
          </Text>
        )}
      </Panel>
    </>
  );
}

/** What comes next: a drive, or the sale. */
function Roads({ lead }: { lead: AvtoLead }) {
  const { t } = useTranslation();
  const router = useRouter();
  const from = `?lead=${encodeURIComponent(lead.id)}&vehicle=${encodeURIComponent(lead.vehicle?.id ?? '')}`;
  const deal = lead.deals.find(({ status }) => isOpenDeal(status));
  return (
    <View style={{ gap: 10 }}>
      <Button
        leads
        look="soft"
        icon="steering"
        label={t('salesA.book_test_drive')}
        onPress={() => router.navigate(`/avto/sales/drive/new${from}`)}
      />
      {deal ? (
        <Button
          leads
          icon="handshake-outline"
          label={`${t('salesA.deals')}: ${deal.doc_no}`}
          onPress={() => router.navigate(`/avto/sales/deal/${encodeURIComponent(deal.id)}`)}
        />
      ) : (
        <Button
          leads
          icon="handshake-outline"
          label={t('salesA.create_deal')}
          onPress={() => router.navigate(`/avto/sales/deal/new${from}`)}
        />
      )}
    </View>
  );
}

function Past({ lead: { test_drives, deals, events } }: { lead: AvtoLead }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <>
      {test_drives.length > 0 && (
        <Panel title={t('salesA.test_drives')} gap={0}>
          {test_drives.map(({ id, starts_at, status }, i) => (
            <InnerRow
              key={id}
              first={i === 0}
              title={fmtDateTime(starts_at)}
              right={<Pill label={codeText('salesA.td_', status)} tone={toneOf(TD_TONE, status)} />}
              onPress={() => router.navigate(`/avto/sales/drive/${encodeURIComponent(id)}`)}
            />
          ))}
        </Panel>
      )}
      {deals.length > 0 && (
        <Panel title={t('salesA.deals')} gap={0}>
          {deals.map(({ id, doc_no, status }, i) => (
            <InnerRow
              key={id}
              first={i === 0}
              title={doc_no}
              right={<Pill label={codeText('salesA.ds_', status)} tone={toneOf(DEAL_TONE, status)} />}
              onPress={() => router.navigate(`/avto/sales/deal/${encodeURIComponent(id)}`)}
            />
          ))}
        </Panel>
      )}
      {events.length > 0 && (
        <Panel title={t('salesA.activity')}>
          {events.slice(0, EVENTS).map(({ kind, message, at, actor }, i) => (
            <View key={`${at} ${i}`}>
              <Text style={kit.text}>{[codeText('salesA.ev_', kind), message].filter(Boolean).join(': ')}</Text>
              <Text style={kit.muted}>{joined(fmtDateTime(at), actor)}</Text>
            </View>
          ))}
        </Panel>
      )}
    </>
  );
}
