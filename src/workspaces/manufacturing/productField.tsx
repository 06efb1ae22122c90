import { createContext, type ReactNode, use, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { newKey } from '@/core/mergeRows';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { FieldBox } from '@/ui/fieldBox';
import { joined, uom } from '@/ui/format';
import { QtyField } from '@/ui/numberField';
import { PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useProducts } from './lists';

type Asked = { title: string; value: string | null; none?: string; choose: (id: string | null) => void };
const Products = createContext<{ list: ReturnType<typeof useProducts>; ask: (what: Asked) => void } | null>(null);

type ChoiceProps = {
  /** Their barcodes are offered beside their names. */
  codes?: boolean;
  children: ReactNode;
};
/** Around a form with `ProductField`s: one list and one sheet serve them all, since there may be many of both. */
export function ProductChoice({ codes, children }: ChoiceProps) {
  const list = useProducts();
  const [asked, ask] = useState<Asked | null>(null);
  const options = list.data?.[codes ? 'coded' : 'options'] ?? [];
  return (
    <Products value={{ list, ask }}>
      {children}
      <PickerSheet
        visible={asked !== null}
        title={asked?.title ?? ''}
        options={asked?.none === undefined ? options : [{ id: null, label: asked.none }, ...options]}
        selectedId={asked?.value ?? (asked?.none === undefined ? undefined : null)}
        onSelect={(id) => {
          asked?.choose(id);
          ask(null);
        }}
        onClose={() => ask(null)}
      />
    </Products>
  );
}

type FieldProps = {
  title: string;
  value: string | null;
  onChange: (id: string | null) => void;
  /** What "no product" is called, where it can be chosen. */
  none?: string;
  /** What the chosen one is called, should the list lack it. */
  own?: string | null;
  /** The title stands above the field. */
  captioned?: boolean;
  /** What stands there until one is chosen. */
  placeholder?: string;
  required?: boolean;
  disabled?: boolean;
};

/** Chooses a product. It stands within `ProductChoice`. */
export function ProductField({
  title,
  value,
  onChange,
  none,
  own,
  captioned = true,
  placeholder = '—',
  ...field
}: FieldProps) {
  const products = use(Products);
  if (!products) throw new Error('a ProductField stands within ProductChoice');
  const { list, ask } = products;
  const name = value ? (list.data?.byId.get(value)?.name_az ?? own) : none;
  const failed = list.data ? null : list.error;
  return (
    <FieldBox
      {...field}
      name={title}
      label={captioned ? title : undefined}
      icon="package-variant-closed"
      text={failed ? null : name}
      placeholder={failed ? joined(name, failed) : placeholder}
      end={failed ? 'refresh' : 'chevron-down'}
      onPress={() => (failed ? list.reload() : ask({ title, value, none, choose: onChange }))}
    />
  );
}

export type ProductLine = { key: string; product_id: string | null; qty: string };
/** A line with a key of its own, as `useLines` wants it. */
export const productLine = (product_id: string | null = null, qty = '1'): ProductLine => ({
  key: newKey(),
  product_id,
  qty,
});

type LinesProps = {
  lines: readonly ProductLine[];
  onChange: (lines: ProductLine[]) => void;
  /** Somebody may only read them: nothing can be added or removed. */
  readOnly?: boolean;
  productLabel: string;
  qtyLabel: string;
  addLabel: string;
  removeLabel?: string;
  /** Shows the product's unit beside the quantity. */
  units?: boolean;
  /** The last line stays. */
  keepsOne?: boolean;
};

/** Rows of a product and its quantity, within `ProductChoice`. */
export function ProductQtyLines({ lines, onChange, readOnly, productLabel, qtyLabel, addLabel, ...p }: LinesProps) {
  const { t } = useTranslation();
  const products = use(Products)?.list.data;
  const unitOf = (line: ProductLine) => p.units && line.product_id && products?.byId.get(line.product_id)?.unit;
  const patch = (key: string, change: Partial<ProductLine>) =>
    onChange(lines.map((line) => (line.key === key ? { ...line, ...change } : line)));
  return (
    <View style={s.lines}>
      {lines.map((line, i) => (
        <View key={line.key} style={[s.line, i > 0 && kit.divided]}>
          <ProductField
            title={productLabel}
            captioned={false}
            placeholder={productLabel}
            value={line.product_id}
            onChange={(product_id) => patch(line.key, { product_id })}
            disabled={readOnly}
          />
          <View style={kit.row}>
            <View style={kit.fill}>
              <QtyField
                accessibilityLabel={qtyLabel}
                placeholder={qtyLabel}
                value={line.qty}
                onChange={(qty) => patch(line.key, { qty })}
                editable={!readOnly}
              />
            </View>
            {unitOf(line) && <Text style={kit.muted}>{uom(unitOf(line) || null)}</Text>}
            {!readOnly && !(p.keepsOne && lines.length === 1) && (
              <Bin
                name={p.removeLabel ?? t('common.delete')}
                onPress={() => onChange(lines.filter((other) => other.key !== line.key))}
              />
            )}
          </View>
        </View>
      ))}
      {!readOnly && (
        <Button look="soft" icon="plus" label={addLabel} onPress={() => onChange([...lines, productLine()])} />
      )}
    </View>
  );
}

const s = StyleSheet.create({
  lines: { gap: 12 },
  line: { gap: 8, paddingTop: 12 },
});
