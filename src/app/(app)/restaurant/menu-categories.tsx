import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { Locked } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { createCategory, deleteCategory, fetchMenuCategories, type MenuCategory } from '@/workspaces/restaurant/menu';
import { inOrder } from '@/workspaces/restaurant/menuFinder';
import { Told } from '@/workspaces/restaurant/restaurantPage';

const load = async () => inOrder(await fetchMenuCategories());

/** Under which headings the menu lists its dishes. */
export default function MenuCategories() {
  const { t } = useTranslation();
  const categories = useRecord(load, { errorText: restErr });
  const { data, error, busy, refusal, refuse, reload } = categories;
  const [name, setName] = useState('');
  const add = () => {
    if (name.trim())
      return categories.act(
        'add',
        () => createCategory(name.trim(), data?.length ?? 0),
        () => setName(''),
      );
  };
  return (
    <View style={kit.page}>
      <Told wrong={refusal} onWrongRead={() => refuse(null)} />
      <View style={kit.fill}>
        <ListFrame
          items={data}
          keyOf={({ id }) => id}
          row={(category) => <Category category={category} reload={reload} />}
          head={
            <Panel>
              <View style={kit.row}>
                <View style={kit.fill}>
                  <Locked on={categories.sending}>
                    <Field
                      accessibilityLabel={t('mobile.rest2.cat.name_ph')}
                      placeholder={t('mobile.rest2.cat.name_ph')}
                      maxLength={120}
                      value={name}
                      onChangeText={setName}
                    />
                  </Locked>
                </View>
                <Button icon="plus" label={t('mobile.rest2.add')} busy={busy === 'add'} onPress={add} />
              </View>
            </Panel>
          }
          error={error}
          errorAbove
          empty={t('mobile.rest2.cat.empty')}
          refreshing={categories.refreshing}
          onRefresh={() => reload(true)}
        />
      </View>
    </View>
  );
}

function Category({ category, reload }: { category: MenuCategory; reload: () => unknown }) {
  const { t } = useTranslation();
  const { id, name, active, kitchen_station } = category;
  const { refusal, act } = useRowAction(reload, { title: '', row: category, errorText: restErr });
  const remove = async () => {
    const message = t('mobile.rest2.cat.delete_confirm', { name });
    if (await ask({ title: t('mobile.rest2.cat.delete'), message, yes: t('mobile.rest2.delete'), danger: true }))
      await act('delete', () => deleteCategory({ id }));
  };
  return (
    <Tap onPress={remove}>
      <ListRow
        icon="shape-outline"
        tint={active ? 'green' : 'grey'}
        title={name}
        subtitle={kitchen_station}
        badge={{ label: t('mobile.rest2.delete'), tone: 'red' }}
      >
        {refusal && <ErrorLine text={refusal} />}
      </ListRow>
    </Tap>
  );
}
