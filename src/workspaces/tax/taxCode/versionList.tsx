import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { TaxCode } from '../taxCodes';
import { rateLabel, validity } from './versions';

const HERE = '/manage/finance/tax-codes';

/** All versions of a code. `open`: the id of the one on the screen; without it the screen makes a new one. */
export function Versions({ versions, open, edits }: { versions: readonly TaxCode[]; open?: string; edits: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const [first] = versions;
  const to = (route: string) => () => router.navigate(`${HERE}/${route}`);
  return (
    <FormSection title={t('mobile.tax4.codes.versions_of', { code: first.code })}>
      <View>
        {versions.map((version, i) => (
          <InnerRow
            key={version.id}
            first={i === 0}
            title={validity(version)}
            sub={joined(version.report_line, version.note)}
            value={rateLabel(version)}
            right={
              version.id === open ? (
                <Icon name="check" size={22} color={colors.primary} />
              ) : (
                <Icon name="chevron-right" size={22} color={colors.textMuted} />
              )
            }
            onPress={version.id === open ? undefined : to(encodeURIComponent(version.id))}
          />
        ))}
      </View>
      {open && edits && (
        <Button
          leads
          look="soft"
          icon="plus"
          label={t('mobile.tax4.codes.new_version')}
          onPress={to(`new?from=${encodeURIComponent(first.id)}`)}
        />
      )}
      <Text style={kit.muted}>{t('mobile.tax4.codes.source_hint')}</Text>
    </FormSection>
  );
}
