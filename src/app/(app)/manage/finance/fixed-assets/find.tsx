import { useIsFocused, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { IdError } from '@/core/paths';
import { i18n } from '@/i18n/i18n';
import { Button } from '@/ui/button';
import { ownText } from '@/ui/errors';
import { Field } from '@/ui/form';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { CameraScanner, scanFeedback } from '@/ui/scan';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useLeave } from '@/ui/useClose';
import { fetchAssetByQr, qrToken } from '@/workspaces/assets/assets';
import { cardPath } from '@/workspaces/assets/texts';

const isNowhere = (e: unknown) => e instanceof IdError || (e instanceof ApiError && e.status === 404);
const whyNot = (e: unknown) => (isNowhere(e) ? i18n.t('mobile.fa.not_found') : ownText(e));

/** Opens the card of an asset by its label. */
export default function FindAssetScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const here = useIsFocused();
  const [text, setText] = useState('');
  const { busy, error, run } = useAction(whyNot);

  const find = (code: string) => {
    const token = qrToken(code);
    if (!token) return;
    return run('find', async () => {
      const { id } = await fetchAssetByQr(token);
      leave(() => router.replace(cardPath(id)));
    });
  };
  return (
    <PageScroll>
      <Text style={kit.text}>{t('mobile.fa.find_hint')}</Text>
      <CameraScanner
        active={here && busy === null}
        onScan={(code) => {
          scanFeedback();
          find(code);
        }}
      />
      <View style={kit.row}>
        <View style={kit.fill}>
          <Field
            accessibilityLabel={t('mobile.fa.find_hint')}
            placeholder=".../finance/fixed-assets/qr/…"
            value={text}
            onChangeText={setText}
            autoCapitalize="none"
            autoCorrect={false}
            returnKeyType="go"
            onSubmitEditing={() => find(text)}
          />
        </View>
        <Button
          label={t('mobile.fa.open')}
          spin="label"
          busy={busy !== null}
          disabled={!text.trim()}
          onPress={() => find(text)}
        />
      </View>
      {error && <Notice tone="red" text={error} />}
    </PageScroll>
  );
}
