import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useUiHidden } from '@/core/uiLayout';
import { Field } from '@/ui/form';
import { SelectField } from '@/ui/picker';

export type CardEntry = { account: string | null; terminalRef: string };
type Props = {
  accounts: readonly { id: string; name: string }[];
  value: CardEntry;
  onChange: (value: CardEntry) => void;
};

/** Where the money of a card payment goes, and the receipt of the terminal that took it. */
export function CardFields({ accounts, value, onChange }: Props) {
  const { t } = useTranslation();
  const isHidden = useUiHidden('pos');
  return (
    <View style={{ gap: 12 }}>
      {accounts.length > 0 && (
        <SelectField
          captioned
          title={t('mobile.pos2.bank_account')}
          icon="bank-outline"
          options={accounts.map(({ id, name }) => ({ id, label: name }))}
          selectedId={value.account}
          onSelect={(account) => onChange({ ...value, account })}
        />
      )}
      {!isHidden('field.terminal_ref') && (
        <Field
          label={t('mobile.pos2.terminal_ref')}
          placeholder="0001234"
          autoCorrect={false}
          value={value.terminalRef}
          onChangeText={(terminalRef) => onChange({ ...value, terminalRef })}
        />
      )}
    </View>
  );
}
