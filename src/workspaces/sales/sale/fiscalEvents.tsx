import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ActionButton, Card, CardTitle } from '@/ui/cards';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDateTime } from '@/ui/format';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { fonts, type Tone } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useApiErrorText } from '../errors';
import { type FiscalEvent, fetchFiscalEvents, retryFiscal } from '../sales';

const TONES: Partial<Record<string, Tone>> = { success: 'green', failed: 'red', pending: 'orange' };
const hasFailed = (events: readonly FiscalEvent[] | null) => events?.[0]?.status === 'failed';

type Props = { saleId: string; canRetry: boolean; onRetried: () => void };

/** The attempts to get a sale its fiscal receipt; when the last one has failed, the way to another. */
export function FiscalEventsCard({ saleId, canRetry, onRetried }: Props) {
  const { t } = useTranslation();
  const { data: events, setData } = useFresh(() => fetchFiscalEvents(saleId), { question: saleId, focus: false });
  const { busy, error, run } = useAction(useApiErrorText());
  if (!events || events.length === 0) return null;

  const retry = async () => {
    const done = await run('retry', async () => {
      const look = async () => {
        const there = await fetchFiscalEvents(saleId);
        setData(there);
        return hasFailed(there);
      };
      if (!(await look())) return; // a colleague, or an earlier try, has got it meanwhile
      try {
        await retryFiscal(saleId);
      } catch (e) {
        if (await look().catch(() => true)) throw e;
        return;
      }
      await look().catch(() => {}); // the next try looks first
    });
    if (done) onRetried();
  };
  return (
    <Card>
      <CardTitle>{t('mobile.sales2.fiscal.title')}</CardTitle>
      {events.map((event, i) => (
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
      {error && <ErrorLine text={error} />}
      {canRetry && hasFailed(events) && (
        <ActionButton
          tone="danger"
          icon="refresh"
          label={t('mobile.sales2.fiscal.retry')}
          busy={busy === 'retry'}
          onPress={retry}
        />
      )}
    </Card>
  );
}

const s = StyleSheet.create({ event: { gap: 4, paddingVertical: 8 } });
