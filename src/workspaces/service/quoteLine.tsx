import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { ErrorLine } from '@/ui/errorLine';
import { Across, ChoiceChips, Field } from '@/ui/form';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { QUOTE_LINE_KINDS } from './quotations';
import { type TypedLine, whyLeftOut, withQty } from './quoteForm';
import { quoteKindText } from './texts';

type Props = {
  line: TypedLine;
  place: number;
  onChange: (change: Partial<TypedLine>) => void;
  /** Missing for the only line. */
  onRemove?: () => void;
};

/** One line of a new quotation. */
export function QuoteLineFields({ line, place, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const why = whyLeftOut(line);
  return (
    <View style={[{ gap: 10 }, place > 1 && [kit.divided, { paddingTop: 10 }]]}>
      <View style={[kit.row, { minHeight: 44 }]}>
        <Text style={[kit.title, kit.fill]}>#{place}</Text>
        {onRemove && <Bin name={`${t('common.delete')} #${place}`} onPress={onRemove} />}
      </View>
      <ChoiceChips
        options={QUOTE_LINE_KINDS}
        selected={line.kind}
        onSelect={(kind) => onChange({ kind })}
        labelOf={quoteKindText}
      />
      <Field
        multiline
        label={t('mobile.svc2.quote.desc')}
        value={line.description}
        onChangeText={(description) => onChange({ description })}
        fault={why === 'no_desc' ? '' : undefined}
      />
      <Across>
        <DecimalField
          label={t('mobile.svc2.quote.qty')}
          value={line.qty}
          onChange={(qty) => onChange({ qty })}
          onBlur={() => onChange({ qty: withQty(line).qty })}
        />
        <MoneyField
          label={t('mobile.svc2.quote.price')}
          placeholder="0.00"
          value={line.price}
          onChange={(price) => onChange({ price })}
        />
      </Across>
      {why && <ErrorLine text={t(`mobile.svc2.quote.${why}`)} />}
    </View>
  );
}
