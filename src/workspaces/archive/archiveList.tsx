import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { Group, MoreButton } from '@/ui/groupedList';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { usePaged } from '@/ui/usePaged';
import { ARCHIVE_FILTERS, fetchCustomerArchive } from './archive';
import { ArchiveRow, Chips } from './kit';

const KINDS = ['all', 'sale', 'order', 'payment', 'deposit', 'return'] as const;

const loadError = (e: unknown) => errorText(e, { status: { 403: 'custpage.no_access' } });

/** A customer's archived documents, for a place on a page of the customer. */
export function ArchiveList({ customerId }: { customerId: string }) {
  const { t } = useTranslation();
  const [kind, setKind] = useState<(typeof KINDS)[number]>('all');
  const types = kind === 'all' ? undefined : ARCHIVE_FILTERS[kind];
  const { items, total, error, moreError, loadingMore, loadMore, reload } = usePaged(
    (offset) => fetchCustomerArchive(customerId, { types, offset }),
    `${customerId} ${kind}`,
    { focus: false, errorText: loadError },
  );
  return (
    <View style={{ gap: 12 }}>
      <Chips
        options={KINDS.map((id) => ({ id, label: t(`mobile.field.h_${id}`) }))}
        value={kind}
        onChange={(id) => setKind(id as typeof kind)}
      />
      <Text style={kit.muted}>{t('archive.read_only_note')}</Text>
      {!items && <PageState inline error={error} onRetry={() => reload()} />}
      {items?.length === 0 && <Text style={kit.muted}>{t('archive.empty')}</Text>}
      {items && items.length > 0 && (
        <Group>
          {items.map((doc, i) => (
            <ArchiveRow key={doc.id} doc={doc} first={i === 0} />
          ))}
        </Group>
      )}
      {moreError && <ErrorLine text={moreError} />}
      <MoreButton
        shown={items?.length ?? 0}
        total={total}
        busy={loadingMore}
        onPress={loadMore}
        label={`${t('mobile.field.h_more')} (${items?.length}/${total})`}
      />
    </View>
  );
}
