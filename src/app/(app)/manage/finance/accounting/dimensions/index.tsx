import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import {
  backfillParties,
  createDimensionType,
  DIMENSION_KINDS,
  fetchDimensionTypes,
  type NewType,
} from '@/core/company/dimensions';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';

const EMPTY: NewType = { code: '', name: '', kind: 'custom' };

/** What postings are analysed by, beside their accounts. */
export default function Dimensions() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  const closes = hasPerm(claims, 'accounting.close');
  const { data: types, error, refreshing, reload } = useFresh(() => fetchDimensionTypes());
  if (!types) return <PageState error={error} onRetry={reload} />;

  const open = (id: string) =>
    router.navigate({ pathname: '/manage/finance/accounting/dimensions/[id]', params: { id } });
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
      {closes && <Backfill />}
      <SectionLabel>{t('mobile.acc3.gl.dimension_types')}</SectionLabel>
      {types.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.gl.empty')}</Text>}
      {types.map(({ id, name, kind, system, active }) => (
        <ListRow
          key={id}
          icon="shape-outline"
          tint={system ? 'grey' : 'teal'}
          title={name}
          subtitle={codeText('mobile.acc3.gl.kind_', kind)}
          badge={active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
          onPress={() => open(id)}
        />
      ))}
      {hasPerm(claims, 'accounting.post') && <AddType onAdded={open} />}
    </PageScroll>
  );
}

/** Entries that lack the counterparty of their documents: how many there are, and a way to fill it in. */
function Backfill() {
  const { t } = useTranslation();
  // Counting takes the server a while: the page doesn't wait for it, and says nothing when it fails.
  const { data: missing, busy, act } = useRecord(() => backfillParties(true), { title: t('mobile.acc3.ui.error') });
  if (!missing?.lines) return null;
  const fill = () =>
    act(
      'fill',
      () => backfillParties(false),
      ({ lines, entries }) => tell(t('mobile.acc3.gl.backfill_done', { lines, entries })),
    );
  return (
    <Notice tone="orange" text={t('mobile.acc3.gl.backfill_hint', missing)}>
      <Button label={t('mobile.acc3.gl.backfill_run')} busy={busy !== null} onPress={fill} />
    </Notice>
  );
}

function AddType({ onAdded }: { onAdded: (id: string) => void }) {
  const { t } = useTranslation();
  const { busy, sending, act } = useRecord(null, { title: t('mobile.acc3.ui.error') });
  const [form, setForm] = useState(EMPTY);
  const set = (change: Partial<NewType>) => setForm({ ...form, ...change });
  const [code, name] = [form.code.trim(), form.name.trim()];
  const add = () =>
    act(
      'add',
      () => createDimensionType({ ...form, code, name }),
      ({ id }) => {
        setForm(EMPTY);
        onAdded(String(id)); // the list is read anew on the way back
      },
    );
  return (
    <Sending value={sending}>
      <FormSection title={t('mobile.acc3.gl.add_dimension_type')}>
        <Field
          required
          label={t('mobile.acc3.acc.code')}
          autoCapitalize="none"
          autoCorrect={false}
          value={form.code}
          onChangeText={(code) => set({ code })}
        />
        <Field required label={t('mobile.acc3.gl.name_az')} value={form.name} onChangeText={(name) => set({ name })} />
        <ChoiceChips
          label={t('mobile.acc3.gl.kind')}
          options={DIMENSION_KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`mobile.acc3.gl.kind_${kind}`)}
        />
        <Button label={t('common.save')} busy={busy !== null} disabled={!code || !name} onPress={add} />
      </FormSection>
    </Sending>
  );
}
