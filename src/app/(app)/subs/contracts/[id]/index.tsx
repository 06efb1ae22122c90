import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { money, unbroken } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { LongPage, Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { Actions } from '@/workspaces/subs/contract/actions';
import { EventRow, Head, InvoiceRow, LineRow, Terms } from '@/workspaces/subs/contract/cardParts';
import { fetchContract } from '@/workspaces/subs/contracts';
import { subsErr } from '@/workspaces/subs/errors';

export default function SubsContractCard() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

/** A contract: its terms, what it bills, what has been billed, and all that has happened. */
function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'subs.manage'));
  const record = useRecord(() => fetchContract(id), {
    errorText: subsErr,
    terms: ({ status, mrr, due_now }) => [status, mrr, due_now?.total ?? null],
  });
  const { data, error, refreshing, reload } = record;
  const edits = manages && data?.status !== 'ended';
  const open = (page: string) => router.navigate(`/subs/contracts/${encodeURIComponent(id)}/${page}`);
  useHeader({
    title: data?.doc_no ?? '',
    headerRight: () =>
      data && edits && <HeaderSquare icon="pencil-outline" label={t('common.edit')} onPress={() => open('edit')} />,
  });
  return (
    <LongPage
      head={data && <Head of={data} />}
      error={record.refusal ?? error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    >
      {data && [
        <SectionLabel key="terms">{t('mobile.subs4.terms')}</SectionLabel>,
        <Terms key="term rows" of={data} />,
        manages && <Actions key="actions" of={data} record={record} />,
        <View key="lines" style={kit.row}>
          <View style={kit.fill}>
            <SectionLabel>{t('mobile.subs4.lines')}</SectionLabel>
          </View>
          <Button
            leads
            size="s"
            look="soft"
            icon={edits ? 'playlist-edit' : 'format-list-bulleted'}
            label={t(edits ? 'common.edit' : 'common.view')}
            onPress={() => open('lines')}
          />
        </View>,
        <Rows
          key="line rows"
          rows={data.lines}
          row={(line, first) => <LineRow line={line} first={first} />}
          empty={t('mobile.subs4.no_lines')}
        />,
        <SectionLabel key="invoices">{t('mobile.subs4.invoices')}</SectionLabel>,
        numberOf(data.deferred_left) > 0 && (
          <Text key="deferred" style={kit.muted}>
            {unbroken(t('mobile.subs4.deferred_left', { amt: money(data.deferred_left) }))}
          </Text>
        ),
        <Rows
          key="invoice rows"
          rows={data.invoices}
          row={(invoice, first) => <InvoiceRow invoice={invoice} first={first} />}
          empty={t('mobile.subs4.no_invoices')}
        />,
        data.events.length > 0 && [
          <SectionLabel key="history">{t('mobile.subs4.history')}</SectionLabel>,
          <Rows key="events" rows={data.events} row={(event, first) => <EventRow event={event} first={first} />} />,
        ],
      ]}
    </LongPage>
  );
}
