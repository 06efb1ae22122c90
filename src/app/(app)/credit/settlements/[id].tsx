import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { dmy } from '@/ui/days';
import { money } from '@/ui/format';
import { InfoGrid } from '@/ui/infoGrid';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { fetchSettlement } from '@/workspaces/credit/calls';
import { shortId } from '@/workspaces/credit/dayReport';
import { creditErr } from '@/workspaces/credit/errors';
import { saleCard } from '@/workspaces/credit/kit';

export default function SettlementScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const settlement = useFresh(() => fetchSettlement(id), {
    question: id,
    errorText: creditErr,
  });
  return (
    <RecordPage record={settlement}>
      {(data) => (
        <>
          <Panel title={[data.doc_no, data.partner_name].join(' · ')} gap={12}>
            <InfoGrid
              items={[
                [t('mobile.kredit4.int.date'), dmy(data.paid_on)],
                [t('mobile.kredit4.st.bank'), data.cash_location_name],
                [t('mobile.kredit4.st.expected'), money(data.expected_amount)],
                [t('mobile.kredit4.st.came'), money(data.received_amount)],
                [t('mobile.kredit4.st.diff'), money(data.difference)],
                [t('mobile.kredit4.int.note'), data.note],
              ]}
            />
          </Panel>
          <SectionLabel>{t('mobile.kredit4.st.lines')}</SectionLabel>
          {data.lines.map((line) => (
            <Tap
              key={line.sale_credit_id}
              onPress={() => router.navigate(saleCard(line.sale_id))}
              style={[kit.card, { padding: 14, gap: 4 }]}
            >
              <View style={kit.row}>
                <Text style={[kit.link, kit.fill]}>{line.doc_no || shortId(line.sale_id)}</Text>
                <Text style={kit.amount}>{money(line.amount)}</Text>
              </View>
              {line.contract_no ? (
                <Text style={kit.muted}>{`${t('mobile.kredit4.pay.contract_no')} ${line.contract_no}`}</Text>
              ) : null}
            </Tap>
          ))}
        </>
      )}
    </RecordPage>
  );
}
