import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { categoryOptions } from '@/workspaces/costing/categories';
import { type CostMethod, createCostDoc, fetchCostCategories, fetchCostSettings } from '@/workspaces/costing/costing';
import { docHref } from '@/workspaces/costing/docList';
import { costErr, nextPeriodStart } from '@/workspaces/costing/format';
import { MethodChips, MethodPill, PeriodField } from '@/workspaces/costing/pieces';

const ONCE = { focus: false };

type Asked = { scope?: string; category?: string };

export default function NewMethodChangeScreen() {
  const asked = useParams<Asked>();
  return <NewMethodChange key={JSON.stringify(asked)} {...asked} />;
}

/** A draft that takes a category, or the company, to another costing method. */
function NewMethodChange({ scope, category: asked }: Asked) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const may = useAuthStore((session) => hasPerm(session.claims, 'cost.method.change'));
  const known = useFresh(fetchCostCategories, ONCE);
  const settings = useFresh(fetchCostSettings, ONCE);
  const record = useRecord(null, { errorText: costErr });

  const [wholeCompany, setWholeCompany] = useState(scope === 'company');
  const [categoryId, setCategoryId] = useState(asked ?? null);
  const [method, setMethod] = useState<CostMethod | null>(null);
  const [date, setDate] = useState(''); // untouched: the next month, also when the form stays open into it
  const now = useToday();
  const doc_date = date || nextPeriodStart(now);

  const needed = wholeCompany ? settings : known;
  const categories = known.data ?? [];
  const category = categories.find(({ id }) => id === categoryId);
  const current = wholeCompany ? settings.data?.default_method : category?.effective_method;
  const complete = method !== null && (wholeCompany || category !== undefined);
  const create = async () => {
    if (!complete) return;
    const target = wholeCompany
      ? ({ scope: 'company', category_id: null } as const)
      : ({ scope: 'category', category_id: category?.id ?? null } as const);
    const name = wholeCompany ? null : (category?.name ?? null);
    await record.act(
      'create',
      () => createCostDoc({ kind: 'method', ...target, new_method: method, doc_date }, name),
      ({ id }) => leave(() => router.replace(docHref('method', id))),
    );
  };

  return (
    <FormScreen
      saveLabel={t('mobile.inv2.cost.md.preview_btn')}
      onSave={create}
      record={record}
      disabled={!may || !complete}
    >
      {needed.error && <PageState inline error={needed.error} onRetry={() => needed.reload()} />}
      <FormSection icon="swap-horizontal" title={t('mobile.inv2.cost.md.for')}>
        <ChipSet
          options={[false, true]}
          value={wholeCompany}
          onChange={(whole) => {
            setWholeCompany(whole);
            setMethod(null);
          }}
          labelOf={(whole) => t(whole ? 'mobile.inv2.cost.md.company_default' : 'mobile.inv2.cost.doc.category')}
        />
        {!wholeCompany && (
          <SelectField
            title={t('mobile.inv2.cost.doc.category')}
            captioned
            required
            icon="tag-outline"
            placeholder={t('mobile.inv2.cost.settings.pick')}
            options={categoryOptions(categories)}
            selectedId={categoryId ?? undefined}
            onSelect={(id) => {
              setCategoryId(id);
              setMethod(null);
            }}
          />
        )}
      </FormSection>
      <FormSection icon="calculator-variant-outline" title={t('mobile.inv2.cost.md.old_new')}>
        <View style={kit.row}>
          {current ? <MethodPill m={current} /> : <Text style={kit.muted}>—</Text>}
          <Text style={kit.muted}>→</Text>
        </View>
        <MethodChips without={current} value={method} onChange={setMethod} />
        {method && <Text style={kit.muted}>{t(`mobile.inv2.cost.m_hint.${method}`)}</Text>}
      </FormSection>
      <FormSection icon="calendar" title={t('mobile.inv2.cost.md.date')} subtitle={t('mobile.inv2.cost.md.rules')}>
        <PeriodField label={t('mobile.inv2.cost.md.date')} value={doc_date} onChange={setDate} />
      </FormSection>
    </FormScreen>
  );
}
