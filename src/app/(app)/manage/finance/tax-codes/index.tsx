import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { joined, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { fonts, type Tone, toneOf } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { codesOf, rateLabel, validity } from '@/workspaces/tax/taxCode/versions';
import { fetchTaxCodes, type TaxCode } from '@/workspaces/tax/taxCodes';

const HERE = '/manage/finance/tax-codes';
const RECOVERY_TONE: Record<string, Tone> = { full: 'green', partial: 'orange' };

/** The company's own tax codes, each by the version that is valid today. */
export default function TaxCodes() {
  const { t } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post', 'finance.tax_reports.edit'));
  const { data, error, refreshing, reload } = useFresh(fetchTaxCodes);
  return (
    <ListFrame
      items={data && codesOf(data, now)}
      keyOf={({ version }) => version.code}
      row={({ version, count }) => (
        <Code
          version={version}
          count={count}
          onPress={() => router.navigate(`${HERE}/${encodeURIComponent(version.id)}`)}
        />
      )}
      head={
        <>
          {edits && <AddButton label={t('mobile.tax4.codes.new_code')} to={`${HERE}/new`} />}
          <Text style={kit.muted}>{t('mobile.tax4.codes.codes_hint')}</Text>
        </>
      }
      foot={!!data?.length && <Text style={kit.muted}>{t('mobile.tax4.codes.source_hint')}</Text>}
      error={error}
      errorAbove
      empty={t('mobile.tax4.codes.none')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Code({ version, count, onPress }: { version: TaxCode; count: number; onPress: () => void }) {
  const { t } = useTranslation();
  const { code, name, tax_type, calc_method, recoverability, confirmed, active } = version;
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, fonts.mono, kit.fill]}>{code}</Text>
        <Text style={kit.amount}>{rateLabel(version)}</Text>
      </View>
      <Text style={kit.text}>{name}</Text>
      <Text style={kit.muted}>
        {joined(
          codeText('mobile.tax4.codes.type_', tax_type),
          codeText('mobile.tax4.codes.method_', calc_method),
          `${t('mobile.tax4.codes.col_input_acc')}: ${version.input_account_code ?? NONE}`,
          `${t('mobile.tax4.codes.col_output_acc')}: ${version.output_account_code ?? NONE}`,
        )}
      </Text>
      <Text style={kit.muted}>
        {joined(validity(version), count > 1 && t('mobile.tax4.codes.n_versions', { count }))}
      </Text>
      <View style={kit.wrap}>
        <Pill
          label={`${t('mobile.tax4.codes.col_recovery')}: ${codeText('mobile.tax4.codes.recovery_', recoverability)}`}
          tone={toneOf(RECOVERY_TONE, recoverability)}
        />
        <Pill
          label={t(confirmed ? 'mobile.tax4.codes.confirmed' : 'mobile.tax4.codes.to_confirm')}
          tone={confirmed ? 'green' : 'orange'}
        />
        {!active && <Pill label={t('common.status_inactive')} tone="grey" />}
      </View>
    </Tap>
  );
}
