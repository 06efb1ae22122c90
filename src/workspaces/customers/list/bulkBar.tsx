import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { anyError } from '@/ui/errors';
import { PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useRecord } from '@/ui/useRecord';
import { bulkSetExpeditor } from '../customers';
import { type PriceList, setCustomersPriceList } from '../priceLists';
import type { ExpeditorOption } from '../records';

type Props = {
  ids: readonly string[];
  /** Null: this user may not assign them. */
  agents: readonly ExpeditorOption[] | null;
  priceLists: readonly PriceList[] | null;
  /** Of the list, which shows what they have by now. */
  reload: () => unknown;
  onDone: () => void;
};
type Kind = 'expeditor' | 'price_list';
const NONE = 'none';

/** Gives all picked customers an agent or a price list in one call. */
export function BulkBar({ ids, agents, priceLists, reload, onDone }: Props) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const [open, setOpen] = useState<Kind | null>(null);
  const count = ids.length;
  const { busy, act } = useRecord<never>(null, {
    title: t('mobile.cust3.bulk.selected', { count }),
    errorText: (e, action) => anyError(e, action, 'mobile.common.booked.maybe'),
  });
  const choices = { expeditor: agents ?? [], price_list: (priceLists ?? []).filter((list) => list.active) };

  const assign = async (kind: Kind, id: string | null) => {
    setOpen(null);
    const name = choices[kind].find((one) => one.id === id)?.name ?? '?';
    const short = kind === 'expeditor' ? 'exp' : 'plist';
    const title =
      id === null
        ? t(`mobile.cust3.bulk.${short}_remove_confirm`, { count })
        : t(`mobile.cust3.bulk.${short}_confirm`, { count, name });
    if (!(await ask({ title, yes: t('mobile.cust3.bulk.apply') }))) return;
    const send = () => (kind === 'expeditor' ? bulkSetExpeditor([...ids], id) : setCustomersPriceList([...ids], id));
    await act(
      kind,
      () => send().finally(() => void reload()),
      (done) => {
        onDone();
        const told = { count: done.updated, moved: 'moved' in done ? done.moved : 0 };
        tell(t(id === null ? `mobile.cust3.bulk.${short}_removed` : `mobile.cust3.bulk.${short}_done`, told));
      },
    );
  };
  const sheet = (kind: Kind) => (
    <PickerSheet
      visible={open === kind}
      title={t(`mobile.cust3.bulk.assign_${kind}`)}
      options={[
        { id: NONE, label: t(`mobile.cust3.bulk.remove_${kind}`), icon: 'close-circle-outline', tint: 'red' },
        ...choices[kind].map(({ id, name }) => ({ id, label: name })),
      ]}
      onSelect={(id) => assign(kind, id === NONE ? null : id)}
      onClose={() => setOpen(null)}
    />
  );
  return (
    <View style={[kit.foot, { paddingBottom: Math.max(bottom, 12) }]}>
      <Text style={kit.strong}>{t('mobile.cust3.bulk.selected', { count })}</Text>
      <View style={styles.buttons}>
        {agents && (
          <Button
            label={t('mobile.cust3.bulk.expeditor')}
            icon="account-switch-outline"
            busy={busy !== null}
            onPress={() => setOpen('expeditor')}
            style={kit.fill}
          />
        )}
        {priceLists && (
          <Button
            label={t('mobile.cust3.bulk.price_list')}
            icon="tag-multiple-outline"
            busy={busy !== null}
            onPress={() => setOpen('price_list')}
            style={kit.fill}
          />
        )}
      </View>
      {agents && sheet('expeditor')}
      {priceLists && sheet('price_list')}
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 10 },
});
