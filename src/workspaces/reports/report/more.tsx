import { useTranslation } from 'react-i18next';
import { ErrorLine } from '@/ui/errorLine';
import { MoreButton } from '@/ui/groupedList';
import type { Press } from '@/ui/tap';

type Growing = {
  items: readonly unknown[] | null;
  total: number;
  loadMore: Press;
  loadingMore?: boolean;
  moreError?: string | null;
};

/** Below a list that grows bit by bit, as `usePaged` tells of it: how many are left, or why no more came. */
export function More({ of }: { of: Growing }) {
  const { t } = useTranslation();
  const shown = of.items?.length ?? 0;
  if (shown >= of.total) return null;
  return (
    <>
      {of.moreError && <ErrorLine text={of.moreError} />}
      <MoreButton
        shown={shown}
        total={of.total}
        busy={of.loadingMore ?? false}
        onPress={of.loadMore}
        label={t('mobile.rep3.show_more', { count: of.total - shown })}
      />
    </>
  );
}
