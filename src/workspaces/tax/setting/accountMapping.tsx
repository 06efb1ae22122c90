import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { FieldBox } from '@/ui/fieldBox';
import { Panel } from '@/ui/panel';
import type { PickerOption } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useRowAction } from '@/ui/useRecord';
import { taxErr } from '../errors';
import { type AccountTaxMapping, fetchTaxMapping, saveTaxMapping } from '../mapping';

/** A choice for one account, for the sheet that all of them share. */
export type Asked = {
  title: string;
  options: PickerOption[];
  selected: string | null;
  choose: (code: string | null) => void;
};
type Field = 'profit_tax_status' | 'fs_line';
const PREFIX = { profit_tax_status: 'tax.pts.', fs_line: 'tax.fsl.' } as const;

type Props = {
  account: AccountTaxMapping;
  /** What can be chosen in the profit tax, and in the statements. */
  groups: PickerOption[];
  lines: PickerOption[];
  edits: boolean;
  reload: () => unknown;
  onAsk: (asked: Asked) => void;
};

/** An account with its places. A choice is saved at once; until then the account takes no other one. */
export function AccountMapping({ account, groups, lines, edits, reload, onAsk }: Props) {
  const { t } = useTranslation();
  const { id, code, name, type, profit_tax_status, fs_line } = account;
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: taxErr,
    row: account,
    // The call sends both choices: the other one may have changed.
    still: async (signal) => {
      const now = (await fetchTaxMapping(signal)).find((one) => one.id === id);
      return now?.profit_tax_status === profit_tax_status && now.fs_line === fs_line;
    },
  });
  const choice = (title: string, field: Field, options: PickerOption[]) => {
    const effective = account[`effective_${field}`];
    const usual = effective ? `${t('tax.default')}: ${codeText(PREFIX[field], effective)}` : t('tax.unmapped');
    const chosen = account[field];
    const choose = (picked: string | null) => {
      if (picked !== chosen) act(field, () => saveTaxMapping(id, { profit_tax_status, fs_line, [field]: picked }));
    };
    return (
      <FieldBox
        name={title}
        label={title}
        text={chosen ? codeText(PREFIX[field], chosen) : usual}
        urgent={!effective}
        disabled={!edits || busy !== null}
        onPress={() => onAsk({ title, options: [{ id: null, label: usual }, ...options], selected: chosen, choose })}
      />
    );
  };
  return (
    <Panel dim={busy !== null}>
      <Text style={kit.strong}>
        {`${code} ${name} `}
        <Text style={kit.muted}>{`(${codeText('mobile.acc3.acc.type_', type)})`}</Text>
      </Text>
      {type === 'expense' && choice(t('tax.profit_tax_group'), 'profit_tax_status', groups)}
      {choice(t('tax.fs_line'), 'fs_line', lines)}
    </Panel>
  );
}
