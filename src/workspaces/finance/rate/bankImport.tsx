import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { importCbarRates } from '../rates';

/** Lets the server fetch the rates that the central bank has published for a day. */
export function BankImport({ onDone }: { onDone: () => void }) {
  const { t } = useTranslation();
  const now = useToday();
  const [day, setDay] = useState<string | null>(null); // null: today
  const [done, setDone] = useState<string | null>(null);
  const { busy, refusal, act } = useRecord(null, { errorText: () => t('mobile.fin2.cr.cbar_failed') });
  const load = () => {
    setDone(null);
    return act(
      'import',
      () => importCbarRates(day ?? now),
      ({ imported, codes }) => {
        setDone(t('mobile.fin2.cr.cbar_done', { count: imported, codes: codes.join(', ') }).trim());
        onDone();
      },
    );
  };
  return (
    <Panel title={t('mobile.fin2.cr.cbar_import')}>
      <DateField
        sheet
        required
        label={t('mobile.fin2.cr.cbar_date')}
        value={day ?? now}
        max={now}
        onChange={setDay}
        disabled={busy !== null}
      />
      <Button
        look="soft"
        icon="cloud-download-outline"
        label={busy ? '…' : t('mobile.fin2.cr.cbar_import')}
        onPress={load}
        disabled={busy !== null}
      />
      {done && <Text style={[kit.text, { color: TINT.green.fg }]}>{done}</Text>}
      {refusal && <Text style={kit.error}>{refusal}</Text>}
    </Panel>
  );
}
