import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { DimensionType, dimensionLists } from '@/core/company/dimensions';
import type { GlAccount } from '@/core/company/ledgerAccounts';
import { ErrorLine } from '@/ui/errorLine';
import { Across, Field } from '@/ui/form';
import { Icon } from '@/ui/icon';
import { ListField } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { type PickerOption, withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { DimPicker } from './dimPicker';
import { type FormLine, withAmount } from './form';

type Props = {
  no: number;
  line: FormLine;
  account: GlAccount | undefined;
  accounts: Pick<Parameters<typeof ListField>[0], 'list' | 'options'>;
  types: readonly DimensionType[];
  valuesOf: ReturnType<typeof dimensionLists>;
  faults: readonly string[];
  onChange: (change: Partial<FormLine>) => void;
  /** None while the entry has no line to spare. */
  onRemove?: () => void;
};

export function LineCard({ no, line, account, accounts, types, valuesOf, faults, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const name = `${t('mobile.fin2.gl.line')} ${no}`;
  const amount = (side: 'debit' | 'credit') => (
    <MoneyField
      label={t(`mobile.fin2.gl.${side}`)}
      placeholder="0.00"
      value={line[side]}
      onChange={(text) => onChange(withAmount(side, text))}
    />
  );
  return (
    <Panel
      title={name}
      edge={faults.length > 0 ? colors.danger : undefined}
      gap={12}
      right={
        <Tap name={t('common.delete')} disabled={!onRemove} onPress={onRemove}>
          <Icon name="close" size={22} color={onRemove ? colors.danger : colors.border} />
        </Tap>
      }
    >
      <ListField
        {...accounts}
        options={accounts.list.data ? accounts.options : withOwn([], line.account, line.accountName)}
        title={t('mobile.fin2.gl.account')}
        captioned
        required
        selectedId={line.account || undefined}
        onSelect={(id) => onChange({ account: id ?? '', dims: [] })}
        placeholder={t('mobile.acc3.acc.je_pick_account')}
      />
      {account?.dimensions?.map(({ dimension_type_id, dimension_name, required }, slot) => (
        <DimPicker
          key={`${account.id}|${dimension_type_id}`}
          type={dimension_type_id}
          valuesOf={valuesOf}
          label={dimension_name}
          required={required}
          value={line.dims[slot] ?? null}
          onChange={(value) => onChange({ dims: [0, 1, 2].map((i) => (i === slot ? value : (line.dims[i] ?? null))) })}
        />
      ))}
      <Across>
        {amount('debit')}
        {amount('credit')}
      </Across>
      <Field
        label={t('mobile.acc3.acc.description')}
        value={line.description}
        onChangeText={(description) => onChange({ description })}
      />
      <Charges line={line} types={types} valuesOf={valuesOf} onChange={onChange} />
      {faults.length > 0 && <ErrorLine text={faults.join('\n')} />}
    </Panel>
  );
}

/** The cost centre and the project of a line, which few lines have. */
function Charges({ line, types, valuesOf, onChange }: Pick<Props, 'line' | 'types' | 'valuesOf' | 'onChange'>) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(line.center !== null || line.project !== null);
  const fields = [
    { code: 'cost_center', key: 'center' },
    { code: 'project', key: 'project' },
  ] as const;
  const shown = fields.flatMap((field) => {
    const type = types.find(({ code }) => code === field.code);
    return type ? [{ ...field, type: type.id }] : [];
  });
  if (shown.length === 0) return null;
  if (!open) {
    return (
      <Tap role="link" onPress={() => setOpen(true)}>
        <Text style={kit.link}>{`+ ${t('mobile.fin2.gl.cost_center')} / ${t('mobile.fin2.gl.project')}`}</Text>
      </Tap>
    );
  }
  return (
    <View style={{ gap: 12 }}>
      {shown.map(({ code, key, type }) => (
        <DimPicker
          key={code}
          type={type}
          valuesOf={valuesOf}
          label={t(`mobile.fin2.gl.${code}`)}
          value={line[key]}
          onChange={(value) => onChange({ [key]: value })}
        />
      ))}
    </View>
  );
}

export const accountChoices = (
  accounts: readonly GlAccount[] | null,
  nameOf: (account: GlAccount) => string,
  control: string,
): PickerOption[] =>
  (accounts ?? []).map((one) => ({
    id: one.id,
    label: `${one.code} · ${nameOf(one)}${one.manual_posting === false ? ` (${control})` : ''}`,
  }));
