import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { clearProductImage, uploadProductPhoto } from '@/core/catalog';
import { choosePicture } from '@/core/choosePicture';
import { serverUrl } from '@/core/server';
import { RemoteImage } from '@/platform/remoteImage';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { FormSection } from '@/ui/form';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { errText } from './errors';

const whyNot = errText('photo');

type Props = { productId: string; imageUrl: string | null; onChanged: (imageUrl: string | null) => void };

/** The product's picture. Each change goes to the server at once, apart from the card's own saving. */
export function ProductPhoto({ productId, imageUrl, onChanged }: Props) {
  const { t } = useTranslation();
  const { busy, refusal, refuse, act } = useRecord(null, { errorText: whyNot });
  const [version, setVersion] = useState(0); // a new photo may come under the old address
  const isIcon = imageUrl?.startsWith('icon:');

  const replace = async () => {
    refuse(null);
    const photo = await choosePicture();
    if (!photo) return;
    await act(
      'replace',
      () => uploadProductPhoto(productId, photo),
      ({ image_url }) => {
        setVersion(Date.now());
        onChanged(image_url);
      },
    );
  };
  const remove = async () => {
    const sure = await ask({
      title: t('mobile.inv2.photo.remove_title'),
      message: t('mobile.inv2.photo.remove_msg'),
      yes: t('mobile.inv2.photo.remove'),
      danger: true,
    });
    if (sure) {
      await act(
        'delete',
        () => clearProductImage(productId),
        () => onChanged(null),
      );
    }
  };

  return (
    <FormSection icon="camera-outline" title={t('mobile.inv2.photo.title')} subtitle={t('mobile.inv2.photo.sub')}>
      <View style={kit.row}>
        <View style={styles.frame}>
          {busy ? (
            <ActivityIndicator color={colors.primary} />
          ) : imageUrl?.startsWith('/uploads/') ? (
            <RemoteImage uri={serverUrl(imageUrl) + (version ? `?v=${version}` : '')} style={StyleSheet.absoluteFill} />
          ) : (
            <Icon name={isIcon ? 'emoticon-outline' : 'image-outline'} size={38} color={colors.textMuted} />
          )}
        </View>
        <View style={styles.buttons}>
          <Button
            look="soft"
            icon="camera-plus-outline"
            label={t(imageUrl ? 'mobile.inv2.photo.change' : 'mobile.inv2.photo.add')}
            onPress={replace}
          />
          {imageUrl && (
            <Button
              look="soft"
              tone="red"
              icon="trash-can-outline"
              label={t('mobile.inv2.photo.remove')}
              onPress={remove}
            />
          )}
        </View>
      </View>
      {isIcon && <Text style={kit.muted}>{t('mobile.inv2.photo.icon_hint')}</Text>}
      {refusal && <ErrorLine text={refusal} />}
    </FormSection>
  );
}

const styles = StyleSheet.create({
  frame: {
    width: 96,
    height: 96,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 16,
    backgroundColor: colors.well,
  },
  buttons: { flex: 1, gap: 8 },
});
