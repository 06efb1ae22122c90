import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { Across, ChoiceChips, Field } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { MoneyField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { type PickerOption, SelectField } from '@/ui/picker';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { fetchSuppliers } from '@/workspaces/finance/parties';
import { COST_CURRENCIES, COST_KINDS, type CostKind, SPLIT_METHODS, type SplitMethod } from '../extraCosts';
import type { PurchaseOrder } from '../orders';
import { blankCostRow, type CostRow, costPayeesOk, isFilled, nextKey } from './costRows';

/** Why a preview or a receipt failed; a missing rate names its currency and day. */
export const costError = (e: unknown, ...sections: string[]) =>
  errorText(e, {
    keys: (code) =>
      code === 'fx_rate_missing'
        ? ['mobile.fin2.ec.fx_missing_for']
        : (sections.length > 0 ? sections : ['mobile.fin2.ec.err']).map((section) => `${section}.${code}`),
    values: ({ currency, date }) => ({ cur: currency ?? '', date: date ? fmtDate(String(date)) : '' }),
    none: 'mobile.mgmt.load_failed',
  });

/** Who can be owed an extra cost: the order's supplier first when the list lacks him. */
export function usePayeeOptions(order: Pick<PurchaseOrder, 'supplier_id' | 'supplier_name'> | null): PickerOption[] {
  const known = useFresh(() => fetchSuppliers(), { focus: false }).data ?? [];
  const options = known.map(({ id, name, voen }) => ({ id, label: voen ? `${name} · ${voen}` : name }));
  if (!order || options.some(({ id }) => id === order.supplier_id)) return options;
  return [{ id: order.supplier_id, label: order.supplier_name ?? '—' }, ...options];
}

export function PreviewLoading() {
  const { t } = useTranslation();
  return (
    <View style={kit.row}>
      <ActivityIndicator size="small" color={colors.primary} />
      <Text style={kit.muted}>{t('mobile.pur2.rcv.calculating')}</Text>
    </View>
  );
}

type MethodProps = {
  method: SplitMethod;
  onChange: (method: SplitMethod) => void;
  weightAvailable?: boolean;
  quantityAvailable?: boolean;
};

export function SplitMethodPicker({ method, onChange, weightAvailable, quantityAvailable = true }: MethodProps) {
  const { t } = useTranslation();
  const offered = SPLIT_METHODS.filter(
    (one) => (one !== 'weight' || weightAvailable !== false) && (one !== 'quantity' || quantityAvailable),
  );
  return (
    <>
      <ChoiceChips
        options={offered}
        selected={method}
        onSelect={onChange}
        labelOf={(one) => t(`mobile.fin2.ec.method_${one}`)}
      />
      {weightAvailable === false && <Text style={kit.muted}>{t('mobile.fin2.ec.weight_missing')}</Text>}
    </>
  );
}

type EditorProps = {
  rows: readonly CostRow[];
  onChange: (rows: CostRow[]) => void;
  supplierId: string;
  payeeOptions: PickerOption[];
  newKind?: CostKind;
};

/** The extra costs of a purchase, each with who is owed it. */
export function CostRowsEditor({ rows, onChange, supplierId, payeeOptions, newKind = 'other' }: EditorProps) {
  const { t } = useTranslation();
  return (
    <>
      {rows.map((row, i) => (
        <CostRowCard
          key={row.key}
          row={row}
          number={i + 1}
          supplierId={supplierId}
          payeeOptions={payeeOptions}
          onChange={(changed) => onChange(rows.map((one) => (one.key === row.key ? changed : one)))}
          onRemove={() => onChange(rows.filter((one) => one.key !== row.key))}
        />
      ))}
      <Button
        look="soft"
        icon="plus"
        label={t('mobile.fin2.ec.add_cost')}
        onPress={() => onChange([...rows, blankCostRow(nextKey(rows), newKind, supplierId)])}
      />
      {!costPayeesOk(rows) && <ErrorLine text={t('mobile.fin2.ec.payee_needed')} />}
    </>
  );
}

type RowProps = {
  row: CostRow;
  number: number;
  supplierId: string;
  payeeOptions: PickerOption[];
  onChange: (row: CostRow) => void;
  onRemove: () => void;
};

function CostRowCard({ row, number, supplierId, payeeOptions, onChange, onRemove }: RowProps) {
  const { t } = useTranslation();
  const filled = isFilled(row);
  const own = row.payeeId === supplierId;
  const set = (change: Partial<CostRow>) => onChange({ ...row, ...change });
  return (
    <Panel pad={10} dim={!filled}>
      <View style={kit.row}>
        <Text style={[kit.title, kit.fill]}>{`${number}. ${t(`mobile.fin2.ec.kind_${row.kind}`)}`}</Text>
        {filled ? (
          <Pill
            label={t(own ? 'mobile.fin2.ec.added_to_supplier' : 'mobile.fin2.ec.paid_separately')}
            tone={own ? 'grey' : 'purple'}
          />
        ) : (
          <Text style={kit.muted}>{t('mobile.fin2.ec.empty_row')}</Text>
        )}
        <Tap name={`${number}: ${t('mobile.fin2.ec.remove_row')}`} onPress={onRemove}>
          <Icon name="close" size={22} color={colors.textMuted} />
        </Tap>
      </View>
      <ChoiceChips
        options={COST_KINDS}
        selected={row.kind}
        onSelect={(kind) => set({ kind })}
        labelOf={(kind) => t(`mobile.fin2.ec.kind_${kind}`)}
      />
      <Field
        label={t('mobile.fin2.ec.col_label')}
        placeholder={t('mobile.fin2.ec.label_placeholder')}
        value={row.label}
        onChangeText={(label) => set({ label })}
        maxLength={120}
      />
      <Across>
        <MoneyField
          label={t('mobile.fin2.ec.col_amount_ex_vat')}
          value={row.amount}
          onChange={(amount) => set({ amount })}
          comma="keep"
          placeholder="0.00"
        />
        <MoneyField
          label={t('mobile.fin2.ec.col_vat')}
          value={row.vat}
          onChange={(vat) => set({ vat })}
          comma="keep"
          placeholder="0.00"
        />
      </Across>
      <SelectField
        title={t('mobile.fin2.ec.col_currency')}
        captioned
        options={COST_CURRENCIES.map((code) => ({ id: code, label: code }))}
        selectedId={row.currency}
        onSelect={(currency) => set({ currency: currency ?? 'AZN' })}
      />
      <SelectField
        title={t('mobile.fin2.ec.col_payee')}
        captioned
        required={filled}
        icon="truck-outline"
        placeholder="—"
        options={payeeOptions}
        selectedId={row.payeeId ?? undefined}
        onSelect={(payeeId) => set({ payeeId })}
      />
      <Field
        label={t('mobile.fin2.ec.col_eqaime')}
        value={row.eqaimeNo}
        onChangeText={(eqaimeNo) => set({ eqaimeNo })}
        autoCapitalize="characters"
        maxLength={60}
      />
    </Panel>
  );
}
