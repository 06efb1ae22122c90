import { useTranslation } from 'react-i18next';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ToggleRow } from '@/ui/form';
import { MenuGroup, MenuRow } from '@/ui/rows';

type Props = {
  visible: boolean;
  busy: boolean;
  autoUnknown: boolean;
  onAutoUnknown: (on: boolean) => void;
  onUndo: () => void;
  onCancelCount: () => void;
  onClose: () => void;
};

const CLOSED = 300; // ms until the sheet is gone and the question can show

export function OptionsSheet({ visible, busy, autoUnknown, onAutoUnknown, onUndo, onCancelCount, onClose }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.count.options_title')}
      onClose={onClose}
      foot={
        <>
          <Button
            size="l"
            look="line"
            tone="red"
            label={t('mobile.inv2.count.cancel')}
            disabled={busy}
            onPress={() => {
              onClose();
              setTimeout(onCancelCount, CLOSED);
            }}
          />
          <Button size="l" look="soft" label={t('mobile.ui.close')} onPress={onClose} />
        </>
      }
    >
      <MenuGroup>
        <MenuRow
          first
          icon="undo-variant"
          tint="purple"
          title={t('mobile.count.remove_last')}
          subtitle={t('mobile.count.remove_last_sub')}
          disabled={busy}
          onPress={() => {
            onClose();
            onUndo();
          }}
        />
      </MenuGroup>
      <ToggleRow
        title={t('mobile.stock_counts.auto_unknown')}
        subtitle={t('mobile.stock_counts.auto_unknown_hint')}
        value={autoUnknown}
        onChange={onAutoUnknown}
      />
    </BottomSheet>
  );
}
