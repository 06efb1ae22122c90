import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';

type Props = {
  title: string;
  codes: readonly string[];
  /** Takes one off the list: the piece was counted in another way. */
  onDrop: (at: number) => void;
  onRetry: () => void;
  disabled?: boolean;
};

/** What was scanned and is not in the document. */
export function MissedCodes({ title, codes, onDrop, onRetry, disabled }: Props) {
  const { t } = useTranslation();
  if (codes.length === 0) return null;
  return (
    <Notice tone="red" icon="barcode-off">
      <Text style={kit.error}>{title}</Text>
      <View style={kit.wrap}>
        {codes.map((code, i) => (
          <Button
            key={`${code} ${i}`}
            label={code}
            icon="close"
            look="line"
            tone="red"
            size="s"
            onPress={() => onDrop(i)}
          />
        ))}
      </View>
      <Button label={t('common.retry')} icon="refresh" look="soft" size="s" disabled={disabled} onPress={onRetry} />
    </Notice>
  );
}
