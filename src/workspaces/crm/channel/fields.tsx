import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { CampaignOption } from '@/core/company/campaigns';
import { Field, type FieldProps, noAutofill } from '@/ui/form';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListField } from '@/ui/listField';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { useFresh } from '@/ui/useFresh';
import { campaignTitle } from '../campaign/facts';
import type { Secret } from './form';

type LinkProps = { label: string; red?: boolean; onPress: Press };
const LinkButton = ({ label, red, onPress }: LinkProps) => (
  <Tap onPress={onPress} style={[s.link, red && s.end]}>
    <Icon name={red ? 'close' : 'plus'} size={20} color={red ? colors.danger : colors.primary} />
    <Text style={[kit.link, red && { color: colors.danger }]}>{label}</Text>
  </Tap>
);

type LinesProps<L> = {
  lines: readonly L[];
  onChange: (lines: readonly L[]) => void;
  make: () => L;
  addLabel: string;
  /** `patch` changes the line. */
  draw: (line: L, patch: (fields: Partial<L>) => void) => ReactNode;
};

/** Any number of framed lines, each with a way to remove it. */
export function Lines<L extends { key: string }>({ lines, onChange, make, addLabel, draw }: LinesProps<L>) {
  const { t } = useTranslation();
  return (
    <>
      {lines.map((line) => (
        <View key={line.key} style={s.line}>
          {draw(line, (fields) => onChange(lines.map((one) => (one === line ? { ...one, ...fields } : one))))}
          <LinkButton red label={t('crm.intake.clear')} onPress={() => onChange(lines.filter((one) => one !== line))} />
        </View>
      ))}
      <LinkButton label={addLabel} onPress={() => onChange([...lines, make()])} />
    </>
  );
}

/** For codes: written as they are typed. */
export const CodeField = (field: FieldProps) => <Field autoCapitalize="none" autoCorrect={false} {...field} />;

type SecretProps = { label: string; stored: boolean; value: Secret; onChange: (value: Secret) => void };
export function SecretField({ label, stored, value, onChange }: SecretProps) {
  const { t } = useTranslation();
  const isThere = stored && !value.removed;
  return (
    <>
      <CodeField
        {...noAutofill}
        secureTextEntry
        label={joined(label, t(isThere ? 'crm.intake.secret_set' : 'crm.intake.secret_empty'))}
        maxLength={500}
        value={value.typed}
        onChangeText={(typed) => onChange({ typed, removed: false })}
      />
      {isThere && (
        <LinkButton red label={t('crm.intake.clear')} onPress={() => onChange({ typed: '', removed: true })} />
      )}
    </>
  );
}

type Of = { campaign_id: string | null; campaign: string | null };
type CampaignProps = {
  title: string;
  campaigns: ReturnType<typeof useFresh<CampaignOption[]>>;
  value: Of;
  onChange: (value: Of) => void;
};
/** The campaign of what comes in, closed ones too: their advertisements may still run. */
export function CampaignField({ title, campaigns, value, onChange }: CampaignProps) {
  const known = campaigns.data ?? [];
  const options = [{ id: null, label: '—' }, ...known.map((one) => ({ id: one.id, label: campaignTitle(one) }))];
  const choose = (id: string | null) => {
    if (id !== value.campaign_id)
      onChange({ campaign_id: id, campaign: known.find((one) => one.id === id)?.name ?? null });
  };
  return (
    <ListField
      captioned
      list={campaigns}
      title={title}
      options={withOwn(options, value.campaign_id, value.campaign)}
      selectedId={value.campaign_id}
      onSelect={choose}
    />
  );
}

const s = StyleSheet.create({
  line: { gap: 10, padding: 12, borderRadius: 12, borderWidth: 1, borderColor: colors.border },
  link: { ...kit.row, gap: 4, minHeight: 36, alignSelf: 'flex-start' },
  end: { alignSelf: 'flex-end' },
});
