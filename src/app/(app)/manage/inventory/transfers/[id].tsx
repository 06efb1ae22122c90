import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { fmtDate, fmtDateTime, serverQty, uom } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, statusTone, TINT } from '@/ui/theme';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { errText } from '@/workspaces/catalog/errors';
import {
  cancelStockTransfer,
  confirmStockTransfer,
  fetchStockTransfer,
  type StockLevelChange,
  type StockTransfer,
} from '@/workspaces/inventory/transfers';

const whyNot = errText('tr');

export default function TransferScreen() {
  const { id } = useParams<{ id: string }>();
  return <Transfer key={id} id={id} />;
}

function Transfer({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const may = useAuthStore((session) => hasPerm(session.claims, 'stock.adjust'));
  const [levels, setLevels] = useState<readonly StockLevelChange[]>([]);
  const record = useRecord(() => fetchStockTransfer(id), {
    errorText: whyNot,
    terms: ({ product_id, qty, from_location_id, to_location_id }) => [
      product_id,
      qty,
      from_location_id,
      to_location_id,
    ],
  });
  const { busy, act } = record;

  const cancel = async () => {
    const agreed = await ask({
      title: t('mobile.inv2.tr.cancel_title'),
      message: t('mobile.inv2.tr.cancel_msg'),
      no: t('common.close'),
      yes: t('mobile.inv2.tr.cancel_transfer'),
      danger: true,
    });
    if (agreed) await act('cancel', () => cancelStockTransfer(id));
  };
  const confirm = async () => {
    const agreed = await ask({
      title: t('mobile.inv2.tr.confirm_title'),
      message: t('mobile.inv2.tr.confirm_msg'),
      yes: t('mobile.inv2.tr.confirm'),
    });
    if (agreed) {
      await act(
        'confirm',
        () => confirmStockTransfer(id),
        (done) => setLevels(done.levels),
      );
    }
  };

  const isOpen = ({ status }: StockTransfer) => status === 'draft' && may;
  return (
    <RecordPage
      record={record}
      foot={(data) =>
        isOpen(data) && <FooterButton label={t('mobile.inv2.tr.confirm')} busy={busy === 'confirm'} onPress={confirm} />
      }
    >
      {(data) => (
        <>
          <Panel
            title={data.doc_no || t('mobile.inventory.transfers')}
            right={<Pill label={t(`mobile.inv2.tr.status_${data.status}`)} tone={statusTone(data.status)} />}
          >
            <Pair none="—" label={t('mobile.inv2.tr.item')} value={data.product_name} bold="value" />
            <Pair
              label={t('mobile.inv2.tr.qty')}
              value={`${serverQty(data.qty)} ${uom(data.unit)}`.trim()}
              bold="value"
            />
            <Pair none="—" label={t('mobile.inv2.tr.from')} value={data.from_location_name} />
            <Pair none="—" label={t('mobile.inv2.tr.to')} value={data.to_location_name} />
            <Pair label={t('mobile.inv2.tr.date')} value={fmtDate(data.transfer_date)} />
            <Pair none="—" label={t('mobile.inv2.tr.created_by')} value={data.created_by_name} />
            {data.confirmed_at && (
              <Pair label={t('mobile.inv2.tr.confirmed_at')} value={fmtDateTime(data.confirmed_at)} />
            )}
            <Pair none="hide" label={t('mobile.inv2.tr.note')} value={data.note} />
          </Panel>
          {levels.length > 0 && <Levels levels={levels} />}
          {data.status === 'confirmed' && levels.length === 0 && (
            <Text style={kit.muted}>{t('mobile.inv2.tr.confirmed_hint')}</Text>
          )}
          {isOpen(data) && (
            <View style={kit.row}>
              <Button
                look="soft"
                style={kit.fill}
                label={t('common.edit')}
                onPress={() => router.navigate({ pathname: '/manage/inventory/transfers/edit', params: { id } })}
              />
              <Button
                look="line"
                tone="red"
                style={kit.fill}
                label={t('mobile.inv2.tr.cancel_transfer')}
                busy={busy === 'cancel'}
                onPress={cancel}
              />
            </View>
          )}
        </>
      )}
    </RecordPage>
  );
}

/** What the confirmation has done to the stock of both places. */
function Levels({ levels }: { levels: readonly StockLevelChange[] }) {
  const { t } = useTranslation();
  return (
    <FormSection icon="check-circle-outline" title={t('mobile.inv2.tr.result')}>
      <View>
        <View style={s.row}>
          <View style={kit.fill} />
          <Text style={[kit.muted, s.figure]}>{t('mobile.inv2.tr.before')}</Text>
          <Text style={[kit.muted, s.figure]}>{t('mobile.inv2.tr.change')}</Text>
          <Text style={[kit.muted, s.figure]}>{t('mobile.inv2.tr.after')}</Text>
        </View>
        {levels.map(({ location_id, location_name, before, change, after }) => {
          const grows = Number(change) > 0;
          return (
            <View key={location_id} style={[s.row, kit.divided]}>
              <Text style={[kit.text, kit.fill]}>{location_name || '—'}</Text>
              <Text style={[kit.text, s.figure]}>{serverQty(before)}</Text>
              <Text style={[kit.text, s.figure, { color: grows ? TINT.green.fg : colors.danger }]}>
                {`${grows ? '+' : ''}${serverQty(change)}`}
              </Text>
              <Text style={[kit.strong, s.figure]}>{serverQty(after)}</Text>
            </View>
          );
        })}
      </View>
    </FormSection>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingVertical: 8 },
  figure: { width: 66, textAlign: 'right', fontVariant: ['tabular-nums'] },
});
