import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button } from '@/ui/button';
import { Field, FieldLabel } from '@/ui/form';
import { CameraScanner, scanFeedback } from '@/ui/scan';
import { kit } from '@/ui/styles';
import { useUnadded } from '@/ui/unadded';

type Props = {
  onScan: (code: string) => void;
  /** The count is being closed. */
  locked: boolean;
};

/** How codes get into the count: by the camera, or typed where a label can't be read. */
export function ScanEntry({ onScan, locked }: Props) {
  const { t } = useTranslation();
  const here = useIsFocused();
  const [camera, setCamera] = useState(false);
  const [text, setText] = useState('');
  useUnadded(t('fa.cnt.scan_label'), text.trim() !== '');
  const scan = (code: string) => {
    scanFeedback();
    onScan(code);
  };
  const enter = () => {
    const code = text.trim();
    if (!code) return;
    setText('');
    scan(code);
  };
  return (
    <>
      <Button
        leads
        size="xl"
        look={camera ? 'soft' : 'fill'}
        icon={camera ? 'camera-off-outline' : 'qrcode-scan'}
        label={t(camera ? 'mobile.fa.camera_close' : 'mobile.fa.qr_scan')}
        onPress={() => setCamera(!camera)}
      />
      {camera && <CameraScanner active={here && !locked} onScan={scan} />}
      <View style={{ gap: 6 }}>
        <FieldLabel>{t('fa.cnt.scan_label')}</FieldLabel>
        <View style={kit.row}>
          <View style={kit.fill}>
            <Field
              accessibilityLabel={t('fa.cnt.scan_label')}
              placeholder={t('fa.cnt.scan_ph')}
              value={text}
              onChangeText={setText}
              editable={!locked}
              autoCapitalize="characters"
              autoCorrect={false}
              returnKeyType="done"
              onSubmitEditing={enter}
              submitBehavior="submit" // the keyboard stays for the next code
              blurOnSubmit={false} // the same for a browser
            />
          </View>
          <Button leads label={t('fa.cnt.scan')} disabled={locked || !text.trim()} onPress={enter} />
        </View>
      </View>
    </>
  );
}
