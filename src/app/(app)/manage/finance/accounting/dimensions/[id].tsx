import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import {
  blockDimensionValue,
  createDimensionValue,
  type DimensionValue,
  fetchDimensionTypes,
  fetchDimensionValues,
} from '@/core/company/dimensions';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { dmy, today } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { anyError } from '@/ui/errors';
import { Field, FormSection, SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';

export default function DimensionValues() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post'));
  const [query, setQuery] = useState('');
  const asked = useDebounced(query.trim());
  const { data, error, refreshing, reload } = useFresh(
    async () => {
      const [types, values] = await Promise.all([fetchDimensionTypes(), fetchDimensionValues(id, asked)]);
      return { type: types.find((one) => one.id === id), values };
    },
    { question: id, watch: asked },
  );
  const { busy, run } = useAction((e, name) => {
    const text = anyError(e, name);
    tell(t('mobile.acc3.ui.error'), text);
    return text;
  });
  useStay(busy !== null);
  const type = data?.type;
  useHeader({ title: type?.name ?? t('mobile.acc3.hub.dimensions') });
  const own = type?.has_own_values === true;

  const block = (value: DimensionValue) =>
    run(value.id, async () => {
      await blockDimensionValue(id, value, value.blocked_from ? null : today());
      await reload();
    });
  const add = (code: string, name: string) =>
    run('add', async () => {
      await createDimensionValue({ type: id, code, name });
      await reload();
    });
  return (
    <ListFrame
      items={data?.values ?? null}
      keyOf={(value) => value.id}
      row={(value) => (
        <Panel pad={12} gap={6}>
          <Text style={kit.strong}>{value.label}</Text>
          {own && value.blocked_from && (
            <Text style={kit.muted}>
              {t('mobile.acc3.gl.blocked_from')}: {dmy(value.blocked_from)}
            </Text>
          )}
          {own && writes && (
            <Button
              size="s"
              look="soft"
              style={{ alignSelf: 'flex-start' }}
              tone={value.blocked_from ? 'purple' : 'orange'}
              label={t(value.blocked_from ? 'mobile.acc3.gl.unblock' : 'mobile.acc3.gl.block_from_today')}
              busy={busy === value.id}
              onPress={() => block(value)}
            />
          )}
        </Panel>
      )}
      head={
        <>
          {type?.system && (
            <View style={kit.wrap}>
              <Pill label={t('mobile.acc3.gl.system')} tone="grey" />
            </View>
          )}
          {type && !own && <Text style={kit.muted}>{t('mobile.acc3.gl.entity_values_hint')}</Text>}
          <SearchBox
            placeholder={t('mobile.ui.search')}
            value={query}
            onChangeText={setQuery}
            clear={t('mobile.inv2.clear')}
          />
        </>
      }
      foot={own && writes && <AddValue busy={busy === 'add'} disabled={busy !== null} onAdd={add} />}
      error={error}
      errorAbove
      empty={t('mobile.fin2.gl.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type AddProps = { busy: boolean; disabled: boolean; onAdd: (code: string, name: string) => Promise<boolean> };

function AddValue({ busy, disabled, onAdd }: AddProps) {
  const { t } = useTranslation();
  const [code, setCode] = useState('');
  const [name, setName] = useState('');
  const add = async () => {
    if (!(await onAdd(code.trim(), name.trim()))) return;
    setCode('');
    setName('');
  };
  return (
    <FormSection title={t('mobile.acc3.gl.add_value')}>
      <Field
        required
        label={t('mobile.acc3.acc.code')}
        autoCorrect={false}
        value={code}
        onChangeText={setCode}
        editable={!disabled}
      />
      <Field required label={t('mobile.acc3.gl.name_az')} value={name} onChangeText={setName} editable={!disabled} />
      <Button
        icon="plus"
        label={t('mobile.acc3.gl.add_value')}
        busy={busy}
        disabled={!code.trim() || !name.trim()}
        onPress={add}
      />
    </FormSection>
  );
}
