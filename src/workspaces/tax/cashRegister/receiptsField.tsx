import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadMoney } from '@/ui/numbers';
import { type NkaRow, putNkaReceipt } from '../cashRegisters';
import { taxErr } from '../errors';
import { periodLabel } from '../periods';

type Props = { row: NkaRow; period: string; reload: () => Promise<unknown> };

/**
 * What a cash register's receipts of a month come to. It is sent when the field is left, and also when the month or the
 * screen is: what goes wrong then is told with the register's name.
 */
export function ReceiptsField({ row, period, reload }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const [typed, setTyped] = useState<string | null>(null);
  const [fault, setFault] = useState<string | null>(null);
  const [sending, setSending] = useState(false);
  const unsent = useRef<string>(null);
  const gone = useRef(false);

  const fail = (text: string) => {
    setFault(text);
    if (gone.current) tell(joined(row.name, periodLabel(period)), text);
  };
  const send = async () => {
    const text = unsent.current;
    if (text === null) return;
    if (isBadMoney(text)) return gone.current ? fail(t('mobile.crm2.bad_number')) : undefined; // the field marks it
    unsent.current = null;
    setFault(null);
    setSending(true);
    try {
      await putNkaReceipt({ register_id: row.register_id, period, amount: dotted(text) || '0' });
    } catch (e) {
      unsent.current = text;
      return fail(taxErr(e, 'save'));
    } finally {
      setSending(false);
    }
    if (navigation.isFocused()) await reload();
    setTyped((now) => (now === text ? null : now));
  };

  const last = useRef(send);
  useLayoutEffect(() => {
    last.current = send;
  });
  useFocusEffect(
    useCallback(() => {
      gone.current = false;
      return () => {
        gone.current = true;
        last.current();
      };
    }, []),
  );
  return (
    <>
      <MoneyField
        label={t('tax.nka_receipts')}
        placeholder="0"
        value={typed ?? dec(row.nka)}
        onChange={(text) => {
          unsent.current = text;
          setTyped(text);
          setFault(null);
        }}
        onBlur={send}
        editable={!sending}
        fault={fault}
        style={{ textAlign: 'right' }}
      />
      {fault && <Button size="s" look="soft" icon="refresh" label={t('common.retry')} busy={sending} onPress={send} />}
    </>
  );
}
