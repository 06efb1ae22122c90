import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { isRefusal } from '@/core/api';
import { ToldError } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { fmtDateTime, joined } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { kindText, ownersText } from '@/workspaces/crm/channel/facts';
import { ReceiveLog } from '@/workspaces/crm/channel/log';
import { Setup, WhatsAppNumber } from '@/workspaces/crm/channel/setup';
import { TestLead } from '@/workspaces/crm/channel/testLead';
import { fetchChannel, type IntakeChannel, renewChannelToken } from '@/workspaces/crm/channels';
import { crmErr } from '@/workspaces/crm/errors';

export default function ChannelScreen() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

/** A source of leads: how it is connected, and what has come from it. */
function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const record = useRecord(() => fetchChannel(id), { errorText: crmErr });
  const { data, error, loading, busy } = record;
  const [mayDiffer, setMayDiffer] = useState(false); // a new address was asked for, and no answer came
  useHeader({
    title: data?.name ?? '',
    headerRight: () =>
      data && (
        <HeaderSquare
          icon="pencil-outline"
          label={t('common.edit')}
          onPress={() => router.navigate({ pathname: '/crm/intake/form', params: { id } })}
        />
      ),
  });

  const renew = async () => {
    const yes = t('crm.intake.new_token');
    if (!(await ask({ title: yes, message: t('crm.intake.new_token_hint'), yes, danger: true }))) return;
    await record.act('token', () =>
      renewChannelToken(id).catch((e) => {
        if (isRefusal(e)) throw e;
        setMayDiffer(true);
        throw new ToldError(t('crm.intake.token_maybe'));
      }),
    );
  };
  const isOld = mayDiffer && (error !== null || loading || busy !== null);
  return (
    <RecordPage record={record}>
      {(channel) => (
        <>
          <Summary of={channel} />
          {channel.kind === 'whatsapp' && <WhatsAppNumber of={channel} />}
          <SectionLabel>{t('crm.intake.setup')}</SectionLabel>
          <Setup of={isOld ? { ...channel, url: null } : channel}>
            <Button
              look="line"
              icon="refresh"
              label={t('crm.intake.new_token')}
              busy={busy === 'token'}
              onPress={renew}
            />
            <Text style={kit.muted}>{t('crm.intake.new_token_hint')}</Text>
          </Setup>
          <SectionLabel>{t('crm.intake.test_title')}</SectionLabel>
          <TestLead of={channel} record={record} />
          <SectionLabel>{t('crm.intake.log')}</SectionLabel>
          <ReceiveLog of={channel} />
        </>
      )}
    </RecordPage>
  );
}

function Summary({ of }: { of: IntakeChannel }) {
  const { t } = useTranslation();
  return (
    <Panel>
      <Text style={kit.heading}>{of.name}</Text>
      <Text style={kit.muted}>
        {joined(
          kindText(of.kind),
          t('crm.intake.received', { n: of.received_count }),
          of.last_received_at && t('crm.intake.last', { at: fmtDateTime(of.last_received_at) }),
          !of.is_active && t('crm.intake.inactive'),
        )}
      </Text>
      <Pair label={t('crm.intake.source')} value={of.source_name} none="—" />
      <Pair label={t('mobile.crm2.intake3.ar_campaign')} value={of.campaign} none="hide" />
      <Pair label={t('mobile.crm2.intake3.ar_product')} value={of.product} none="hide" />
      <Pair stacked label={t('crm.intake.owner_rule')} value={ownersText(of)} />
    </Panel>
  );
}
