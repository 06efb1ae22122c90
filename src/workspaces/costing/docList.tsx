import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { fmtDate } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import { type CostDocKind, type CostDocRow, fetchCostDocs } from './costing';
import { cfmt, methodText, statusBadge } from './format';

type Looks = { path: '/manage/inventory/costing/changes' | '/manage/inventory/costing/standard'; icon: IconName } & {
  tint: Tone;
  perm: string;
  texts: 'md' | 'sq';
};

/** What is different between the two kinds of cost documents. */
export const KINDS: Record<CostDocKind, Looks> = {
  method: {
    path: '/manage/inventory/costing/changes',
    icon: 'swap-horizontal',
    tint: 'blue',
    perm: 'cost.method.change',
    texts: 'md',
  },
  standard: {
    path: '/manage/inventory/costing/standard',
    icon: 'tag-text-outline',
    tint: 'orange',
    perm: 'cost.standard',
    texts: 'sq',
  },
};

export const docHref = (kind: CostDocKind, id: string): Href => ({
  pathname: `${KINDS[kind].path}/[id]`,
  params: { id },
});

export function CostDocList({ kind }: { kind: CostDocKind }) {
  const { t } = useTranslation();
  const { path, perm, texts } = KINDS[kind];
  const may = useAuthStore((session) => hasPerm(session.claims, perm));
  return (
    <DataList
      load={() => fetchCostDocs(kind)}
      keyExtractor={({ id }) => id}
      renderItem={(doc) => <DocRow kind={kind} doc={doc} />}
      emptyText={t('mobile.inv2.cost.doc.empty')}
      header={<Text style={kit.muted}>{t(`mobile.inv2.cost.${texts}.list_hint`)}</Text>}
      searchText={({ doc_no, category }) => `${doc_no ?? ''} ${category ?? ''}`}
      add={may ? { label: t(`mobile.inv2.cost.${texts}.new_title`), to: `${path}/new` } : null}
    />
  );
}

function DocRow({ kind, doc }: { kind: CostDocKind; doc: CostDocRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { icon, tint } = KINDS[kind];
  const { id, doc_no, doc_date, status, category, old_method, new_method, line_count, total_diff } = doc;
  const target =
    kind === 'method' && old_method && new_method
      ? `${methodText(old_method, t)} → ${methodText(new_method, t)}`
      : category
        ? `${t('mobile.inv2.cost.doc.category')}: ${category}`
        : t('mobile.inv2.cost.doc.company');
  return (
    <ListRow
      icon={icon}
      tint={tint}
      title={`${doc_no || t('mobile.inv2.cost.status.draft')} · ${fmtDate(doc_date)}`}
      subtitle={`${target} · ${t('mobile.inv2.cost.doc.n_products', { count: line_count })}`}
      subLines={3}
      badge={statusBadge(status, t)}
      value={`${cfmt(total_diff)} ₼`}
      onPress={() => router.navigate(docHref(kind, id))}
    />
  );
}
