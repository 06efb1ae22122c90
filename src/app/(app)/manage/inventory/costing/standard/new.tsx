import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { categoryOptions } from '@/workspaces/costing/categories';
import { createCostDoc, fetchCostCategories } from '@/workspaces/costing/costing';
import { docHref } from '@/workspaces/costing/docList';
import { costErr, nextPeriodStart } from '@/workspaces/costing/format';
import { Amber, PeriodField } from '@/workspaces/costing/pieces';

/** A draft with new standard prices, for one category or for all goods that have one. */
export default function NewStandardPrice() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const may = useAuthStore((session) => hasPerm(session.claims, 'cost.standard'));
  const categories = useFresh(fetchCostCategories, { focus: false });
  const loaded = categories.data !== null;
  const standard = (categories.data ?? []).filter(({ effective_method }) => effective_method === 'standard');
  const record = useRecord(null, { errorText: costErr });

  const [category_id, setCategoryId] = useState<string | null>(null);
  const [date, setDate] = useState(''); // untouched: the next month, also when the form stays open into it
  const now = useToday();
  const doc_date = date || nextPeriodStart(now);

  const create = () => {
    const name = standard.find(({ id }) => id === category_id)?.name ?? null;
    return record.act(
      'create',
      () => createCostDoc({ kind: 'standard', doc_date, category_id }, name),
      ({ id }) => leave(() => router.replace(docHref('standard', id))),
    );
  };

  return (
    <FormScreen
      saveLabel={t('mobile.inv2.cost.sq.create_btn')}
      onSave={create}
      record={record}
      disabled={!may || !loaded || (category_id === null && standard.length === 0)}
    >
      {categories.error && <PageState inline error={categories.error} onRetry={() => categories.reload()} />}
      <FormSection
        icon="tag-text-outline"
        title={t('mobile.inv2.cost.sq.new_title')}
        subtitle={t('mobile.inv2.cost.sq.rules')}
      >
        <PeriodField label={t('mobile.inv2.cost.sq.effective')} value={doc_date} onChange={setDate} />
        <SelectField
          title={t('mobile.inv2.cost.doc.category')}
          captioned
          icon="tag-outline"
          options={[
            { id: null, label: t('mobile.inv2.cost.sq.all_std') },
            ...categoryOptions(categories.data ?? [], standard),
          ]}
          selectedId={category_id}
          onSelect={setCategoryId}
        />
        {loaded && standard.length === 0 && <Amber>{t('mobile.inv2.cost.err.no_standard_products')}</Amber>}
      </FormSection>
    </FormScreen>
  );
}
