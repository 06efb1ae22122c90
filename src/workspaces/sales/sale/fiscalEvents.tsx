import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { CardTitle } from '@/ui/cards';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDateTime } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { fonts, type Tone } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { useApiErrorText } from '../errors';
import { fetchFiscalEvents, retryFiscal } from '../sales';

const TONES: Partial<Record<string, Tone>> = { success: 'green', failed: 'red', pending: 'orange' };

type Props = { saleId: string; canRetry: boolean; onRetried: () => void };

/** The attempts to get a sale its fiscal receipt; when the last one has failed, the way to another. */
export function FiscalEventsCard({ saleId, canRetry, onRetried }: Props) {
  const { t } = useTranslation();
  const { data, refusal, busy, act } = useRecord(() => fetchFiscalEvents(saleId), {
    question: saleId,
    focus: false,
    terms: ([last]) => [last?.id, last?.status], // a colleague may have got the receipt meanwhile
    errorText: useApiErrorText(),
  });
  if (!data || data.length === 0) return null;
  return (
    <Panel>
      <CardTitle>{t('mobile.sales2.fiscal.title')}</CardTitle>
      {data.map((event, i) => (
        <View key={event.id} style={[s.event, i > 0 && kit.divided]}>
          <View style={kit.row}>
            <View style={kit.fill}>
              <Pill label={codeText('mobile.sales2.fiscal.st_', event.status)} tone={TONES[event.status] ?? 'grey'} />
            </View>
            <Text style={kit.muted}>{fmtDateTime(event.submitted_at)}</Text>
          </View>
          {event.fiscal_id && (
            <Text style={kit.muted}>
              {`${t('mobile.sales2.fiscal_id')}: `}
              <Text style={fonts.mono} selectable>
                {event.fiscal_id}
              </Text>
            </Text>
          )}
          {event.device_sn && (
            <Text style={kit.muted}>{`${t('mobile.sales2.fiscal_device')}: ${event.device_sn}`}</Text>
          )}
          {event.error_message && <Text style={kit.error}>{event.error_message}</Text>}
        </View>
      ))}
      {refusal && <ErrorLine text={refusal} />}
      {canRetry && data[0].status === 'failed' && (
        <Button
          look="line"
          tone="red"
          icon="refresh"
          label={t('mobile.sales2.fiscal.retry')}
          busy={busy === 'retry'}
          onPress={() => act('retry', () => retryFiscal(saleId), onRetried)}
        />
      )}
    </Panel>
  );
}

const s = StyleSheet.create({ event: { gap: 4, paddingVertical: 8 } });
