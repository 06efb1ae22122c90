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
import { anyError } from '@/ui/errors';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';

const EMPTY: NewType = { code: '', name: '', kind: 'custom' };

/** What postings are analysed by, beside their accounts. */
export default function Dimensions() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  const closes = hasPerm(claims, 'accounting.close');
  const { data, error, refreshing, reload } = useFresh(async () => {
    const count = closes ? backfillParties(true).catch(() => null) : null;
    return { types: await fetchDimensionTypes(), missing: await count };
  });
  const { busy, run } = useAction((e, name) => {
    const text = anyError(e, name);
    tell(t('mobile.acc3.ui.error'), text);
    return text;
  });
  const [form, setForm] = useState(EMPTY);
  useStay(busy !== null);
  if (!data) return <PageState error={error} onRetry={reload} />;

  const { types, missing } = data;
  const set = (change: Partial<NewType>) => setForm((f) => ({ ...f, ...change }));
  const open = (id: string) =>
    router.navigate({ pathname: '/manage/finance/accounting/dimensions/[id]', params: { id } });
  const fill = () =>
    run('fill', async () => {
      const { lines, entries } = await backfillParties(false);
      tell(t('mobile.acc3.gl.backfill_done', { lines, entries }));
      await reload();
    });
  const code = form.code.trim();
  const name = form.name.trim();
  const add = () =>
    run('add', async () => {
      const { id } = await createDimensionType({ ...form, code, name });
      setForm(EMPTY);
      await reload();
      open(String(id));
    });
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
      {missing && missing.lines > 0 && (
        <Notice tone="orange" text={t('mobile.acc3.gl.backfill_hint', missing)}>
          <Button label={t('mobile.acc3.gl.backfill_run')} busy={busy === 'fill'} onPress={fill} />
        </Notice>
      )}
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
      {hasPerm(claims, 'accounting.post') && (
        <FormSection title={t('mobile.acc3.gl.add_dimension_type')}>
          <Field
            required
            label={t('mobile.acc3.acc.code')}
            autoCapitalize="none"
            autoCorrect={false}
            value={form.code}
            onChangeText={(code) => set({ code })}
            editable={busy === null}
          />
          <Field
            required
            label={t('mobile.acc3.gl.name_az')}
            value={form.name}
            onChangeText={(name) => set({ name })}
            editable={busy === null}
          />
          <FieldLabel>{t('mobile.acc3.gl.kind')}</FieldLabel>
          <ChoiceChips
            options={DIMENSION_KINDS}
            selected={form.kind}
            onSelect={(kind) => set({ kind })}
            labelOf={(kind) => t(`mobile.acc3.gl.kind_${kind}`)}
            disabled={busy !== null}
          />
          <Button label={t('common.save')} busy={busy === 'add'} disabled={!code || !name} onPress={add} />
        </FormSection>
      )}
    </PageScroll>
  );
}
