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
import { sameFields } from '@/core/sameFields';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { dmy, today } from '@/ui/days';
import { Field, FormSection, SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { Sending } from '@/ui/working';

export default function DimensionValues() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post'));
  const [query, setQuery] = useState('');
  const asked = useDebounced(query.trim());
  const { data, error, refreshing, reload } = useFresh(
    async () => {
      const [types, values] = await Promise.all([fetchDimensionTypes(), fetchDimensionValues(id, asked)]);
      return { type: types.find((one) => one.id === id), values, asked };
    },
    { question: id, watch: asked },
  );
  const type = data?.type;
  useHeader({ title: type?.name ?? t('mobile.acc3.hub.dimensions') });
  const own = type?.has_own_values === true;

  return (
    <ListFrame
      items={data?.values ?? null}
      keyOf={(value) => value.id}
      row={(value) => (
        <ValueCard type={id} asked={data?.asked} value={value} own={own} writes={own && writes} reload={reload} />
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
      foot={own && writes && <AddValue key={id} type={id} reload={reload} />}
      error={error}
      errorAbove
      empty={t('mobile.fin2.gl.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type CardProps = {
  type: string;
  /** The search that has found it. */
  asked?: string;
  value: DimensionValue;
  own: boolean;
  writes: boolean;
  reload: () => unknown;
};

function ValueCard({ type, asked, value, own, writes, reload }: CardProps) {
  const { t } = useTranslation();
  const { id, code, name, label, blocked_from } = value;
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    row: value,
    // The call sends code and name, too: a colleague may have changed them.
    still: async (signal) => {
      const now = (await fetchDimensionValues(type, asked, signal)).find((one) => one.id === id);
      return !!now && sameFields(now, { code, name, blocked_from });
    },
  });
  return (
    <Panel pad={12} gap={6}>
      <Text style={kit.strong}>{label}</Text>
      {own && blocked_from && (
        <Text style={kit.muted}>
          {t('mobile.acc3.gl.blocked_from')}: {dmy(blocked_from)}
        </Text>
      )}
      {writes && (
        <Button
          size="s"
          look="soft"
          style={{ alignSelf: 'flex-start' }}
          tone={blocked_from ? 'purple' : 'orange'}
          label={t(blocked_from ? 'mobile.acc3.gl.unblock' : 'mobile.acc3.gl.block_from_today')}
          busy={busy !== null}
          onPress={() => act('block', () => blockDimensionValue(value, blocked_from ? null : today()))}
        />
      )}
    </Panel>
  );
}

const EMPTY = { code: '', name: '' };

function AddValue({ type, reload }: { type: string; reload: () => Promise<void> }) {
  const { t } = useTranslation();
  const { busy, sending, act } = useRecord(null, { title: t('mobile.acc3.ui.error') });
  const [form, setForm] = useState(EMPTY);
  const [code, name] = [form.code.trim(), form.name.trim()];
  const add = () =>
    act(
      'add',
      () => createDimensionValue({ type, code, name }),
      () => {
        setForm(EMPTY);
        reload();
      },
    );
  return (
    <Sending value={sending}>
      <FormSection title={t('mobile.acc3.gl.add_value')}>
        <Field
          required
          label={t('mobile.acc3.acc.code')}
          autoCorrect={false}
          value={form.code}
          onChangeText={(code) => setForm({ ...form, code })}
        />
        <Field
          required
          label={t('mobile.acc3.gl.name_az')}
          value={form.name}
          onChangeText={(name) => setForm({ ...form, name })}
        />
        <Button
          icon="plus"
          label={t('mobile.acc3.gl.add_value')}
          busy={busy !== null}
          disabled={!code || !name}
          onPress={add}
        />
      </FormSection>
    </Sending>
  );
}
