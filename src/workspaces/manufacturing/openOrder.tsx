import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { Button } from '@/ui/button';

/** What a press on a production order does; nothing for somebody who may not open it. */
export function useOpenOrder() {
  const router = useRouter();
  const opens = useMenuAllowed()('/manufacturing/production');
  return (id: string | null | undefined) =>
    id && opens ? () => router.navigate({ pathname: '/manufacturing/production/[id]', params: { id } }) : undefined;
}

type Props = { id: string | null | undefined; no: string | null | undefined; onOpen?: () => void };

/** Leads to a production order, for whoever may open it. */
export function OrderButton({ id, no, onOpen }: Props) {
  const { t } = useTranslation();
  const open = useOpenOrder()(id);
  return (
    open && (
      <Button
        look="soft"
        tone="grey"
        leads
        icon="clipboard-list-outline"
        label={t('mobile.mfg2.qual.open_order', { no: no ?? '' })}
        onPress={() => {
          onOpen?.();
          open();
        }}
      />
    )
  );
}
