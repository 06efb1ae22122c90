import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Keyboard, Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Across, Field, GoodsSearchBox } from '@/ui/form';
import { money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { MoneyField, QtyField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { type DeliveryProduct, searchProducts } from '../orders';
import { useDeliveryText } from '../text';
import { type FormLine, isFree } from './orderForm';

const COLOR = { anbar: '#1F9D55', topdan: '#2563EB', check: '#B45309', none: '#DC2626' };

function useStockText() {
  const { dl } = useDeliveryText();
  return ({ anbar_qty, topdan }: DeliveryProduct) =>
    [
      `${dl('anbar')}: ${Number(anbar_qty) || 0}`,
      ...topdan.map(
        ({ qty, date_label, stale }) =>
          `${dl('topdan')}: ${Number(qty) || 0} · ${date_label}${stale ? ` (${dl('check_needed')})` : ''}`,
      ),
    ].join('   ');
}

type SearchProps = {
  onPick: (product: DeliveryProduct) => void;
  /** Names alone, and so many of them at most. */
  most?: number;
};

/** Finds goods with what the warehouse and the wholesalers have of them. */
export function GoodsSearch({ onPick, most }: SearchProps) {
  const { dl } = useDeliveryText();
  const stockText = useStockText();
  const [typed, setTyped] = useState('');
  const text = typed.trim();
  const { data, error, busy } = useAnswer(() => searchProducts(text), text.length >= 2 ? text : null);
  const rows = error ? [] : data?.slice(0, most);
  return (
    <>
      <GoodsSearchBox placeholder={dl('search_product')} value={typed} onChangeText={setTyped} />
      {text.length >= 2 && (
        <Panel gap={0} pad={10}>
          {busy && <ActivityIndicator color={colors.primary} />}
          {!busy && rows?.length === 0 && <Text style={kit.muted}>{dl('no_products')}</Text>}
          {!busy &&
            rows?.map((product, i) => (
              <InnerRow
                key={product.id}
                first={i === 0}
                title={product.name}
                sub={most ? (product.barcode ?? undefined) : stockText(product)}
                value={most ? undefined : money(product.sale_price)}
                onPress={() => {
                  setTyped('');
                  Keyboard.dismiss();
                  onPick(product);
                }}
              >
                {!most && (
                  <Text style={[kit.muted, { color: COLOR[product.availability] }]}>
                    {dl(`avail_${product.availability}`)}
                  </Text>
                )}
              </InnerRow>
            ))}
        </Panel>
      )}
    </>
  );
}

const MOST = 6;

/** Chooses one product. */
export const ProductPick = ({ onPick }: { onPick: (id: string, name: string) => void }) => (
  <GoodsSearch most={MOST} onPick={({ id, name }) => onPick(id, name)} />
);

type LineProps = { line: FormLine; editable: boolean; onChange: (line: FormLine) => void; onRemove: () => void };

export function GoodsLine({ line, editable, onChange, onRemove }: LineProps) {
  const { t } = useTranslation();
  const { dl, m } = useDeliveryText();
  const stockText = useStockText();
  const { product } = line;
  return (
    <Panel pad={10}>
      <View style={kit.row}>
        <Text style={[kit.title, kit.fill]}>{product.name}</Text>
        {editable && <Bin name={`${product.name}: ${t('common.delete')}`} onPress={onRemove} />}
      </View>
      {(product.topdan.length > 0 || Number(product.anbar_qty) !== 0) && (
        <Text style={kit.muted}>{stockText(product)}</Text>
      )}
      <Across>
        <QtyField
          label={dl('qty')}
          accessibilityLabel={`${product.name}: ${dl('qty')}`}
          value={line.qty}
          onChange={(qty) => onChange({ ...line, qty })}
          comma="keep"
          editable={editable}
        />
        <MoneyField
          label={m('price')}
          accessibilityLabel={`${product.name}: ${m('price')}`}
          value={line.unit_price}
          onChange={(unit_price) => onChange({ ...line, unit_price })}
          comma="keep"
          editable={editable}
        />
        <Field
          label={dl('serial')}
          selectTextOnFocus
          accessibilityLabel={`${product.name}: ${dl('serial')}`}
          value={line.serial_no}
          onChangeText={(serial_no) => onChange({ ...line, serial_no })}
          maxLength={120}
          editable={editable}
        />
      </Across>
      {isFree(line) && <Text style={{ color: colors.warning }}>{dl('zero_price')}</Text>}
    </Panel>
  );
}
