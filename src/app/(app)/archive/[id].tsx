import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { errorText } from '@/ui/errors';
import { Grouped } from '@/ui/groupedList';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { SectionLabel } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { fetchArchiveDoc } from '@/workspaces/archive/archive';
import {
  DetailsCard,
  ExtraFields,
  HeadCard,
  LinkedDocuments,
  TotalsCard,
  Versions,
} from '@/workspaces/archive/document/cards';
import { DocumentLine, showsCost } from '@/workspaces/archive/document/line';

const loadError = (e: unknown) => errorText(e, { status: { 404: 'archive.not_found' } });

export default function ArchiveDocScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const { data, error, refreshing, reload } = useFresh(() => fetchArchiveDoc(id), {
    question: id,
    focus: false,
    errorText: loadError,
  });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  const { lines } = data;
  return (
    <ListFrame
      items={lines}
      keyOf={(line) => line.id}
      gap={0}
      row={(line) => (
        <Grouped first={line === lines[0]} last={line === lines.at(-1)}>
          <DocumentLine line={line} withCost={showsCost(data)} first={line === lines[0]} />
        </Grouped>
      )}
      error={error}
      errorAbove
      empty={<View />}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <HeadCard doc={data} />
          <DetailsCard doc={data} />
          {lines.length > 0 && <SectionLabel>{t('mobile.sales.items')}</SectionLabel>}
        </>
      }
      foot={
        <>
          <TotalsCard doc={data} />
          <LinkedDocuments doc={data} />
          <Versions versions={data.versions ?? []} />
          <ExtraFields fields={data.extra ?? {}} />
        </>
      }
    />
  );
}
