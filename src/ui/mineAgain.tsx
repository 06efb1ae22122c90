import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button } from './button';
import { Notice } from './notice';

type Props = {
  /** What `useForm` gives. */
  record: { showMine?: (() => void) | null } | undefined;
  /** Above the button at the bottom of a screen. */
  inset?: boolean;
};

/** Gives back what was typed where a newer answer shows its own. Stands where a form tells why it wasn't saved. */
export function MineAgain({ record, inset }: Props) {
  const { t } = useTranslation();
  if (!record?.showMine) return null;
  return (
    <View style={inset && { paddingHorizontal: 16, paddingVertical: 8 }}>
      <Notice tone="orange" text={t('mobile.common.mine.note')}>
        <Button look="soft" size="s" label={t('mobile.common.mine.show')} onPress={record.showMine} />
      </Notice>
    </View>
  );
}
