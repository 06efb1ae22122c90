import { useNavigation, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useRecord } from '@/ui/useRecord';
import { createPriceList, fetchPriceLists } from '@/workspaces/customers/priceLists';

export default function PriceListsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const navigation = useNavigation();
  const mayAdd = useAuthStore((session) => hasPerm(session.claims, 'catalog.write'));
  const { data, error, refreshing, reload, busy, refusal, act } = useRecord(fetchPriceLists);
  const [name, setName] = useState('');
  const open = (id: string) => router.navigate({ pathname: '/manage/customers/price-lists/[id]', params: { id } });
  const add = async () => {
    if (!name.trim()) return;
    await act(
      'add',
      () => createPriceList(name.trim()),
      ({ id }) => {
        setName('');
        if (navigation.isFocused()) open(id);
      },
    );
  };
  return (
    <ListFrame
      items={data}
      keyOf={(list) => list.id}
      row={(list) => (
        <ListRow
          icon="tag-outline"
          tint={list.active ? 'purple' : 'grey'}
          title={list.name}
          subtitle={t('mobile.prices.counts', { items: list.item_count, customers: list.customer_count })}
          badge={list.active ? null : { label: t('mobile.prices.inactive'), tone: 'grey' }}
          onPress={() => open(list.id)}
        />
      )}
      head={
        mayAdd && (
          <>
            <View style={kit.row}>
              <View style={kit.fill}>
                <Field
                  accessibilityLabel={t('mobile.prices.new_name')}
                  placeholder={t('mobile.prices.new_name')}
                  value={name}
                  onChangeText={setName}
                  maxLength={120}
                  returnKeyType="done"
                  onSubmitEditing={add}
                />
              </View>
              <Button
                label={t('mobile.prices.add')}
                icon="plus"
                busy={busy !== null}
                disabled={!name.trim()}
                onPress={add}
              />
            </View>
            {refusal && <ErrorLine text={refusal} />}
          </>
        )
      }
      error={error}
      errorAbove={data !== null}
      empty={t('mobile.prices.no_lists')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
