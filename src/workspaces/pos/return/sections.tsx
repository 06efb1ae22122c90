import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { DocDateField } from '@/ui/docDate';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { fmtDateTime, joined, money, NONE } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { tendersText } from '../checkout/texts';
import { REFUND_METHODS, type Sale } from '../till';
import { type Gift, giftsComeBack, type ReturnForm } from './rules';

type Props = { form: ReturnForm; set: (change: Partial<ReturnForm>) => void };

export function SaleHead({ sale }: { sale: Sale }) {
  const { t } = useTranslation();
  return (
    <Panel>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title}>{t('mobile.pos2.returns.sale_no', { no: sale.doc_no || NONE })}</Text>
          <Text style={kit.muted}>
            {joined(fmtDateTime(sale.server_ts), sale.customer_name || t('mobile.pos2.walk_in'))}
          </Text>
          {sale.tenders.some(({ type }) => type.endsWith('credit')) && (
            <Text style={kit.text}>{tendersText(sale.tenders)}</Text>
          )}
        </View>
        <Text style={kit.amount}>{money(sale.grand_total)}</Text>
      </View>
    </Panel>
  );
}

const DECISIONS = ['ask', 'keep'] as const;
const LABELS = { ask: 'mobile.pos2.returns.gift_take_back', keep: 'mobile.pos2.returns.gift_keep' } as const;

type GiftProps = Props & { gifts: readonly Gift[]; onDecide: (gift: ReturnForm['gift']) => void };

/** The server has found that a gift came with what is returned. */
export function GiftBox({ form, set, gifts, onDecide }: GiftProps) {
  const { t } = useTranslation();
  const decided = form.gift === 'keep' || giftsComeBack(gifts, form.entries);
  return (
    <FormSection
      icon="gift-outline"
      title={t('mobile.pos2.returns.gift_title')}
      subtitle={t('mobile.pos2.returns.gift_text')}
    >
      <ChoiceChips
        options={DECISIONS}
        selected={decided ? form.gift : null}
        onSelect={onDecide}
        labelOf={(decision) => t(LABELS[decision])}
      />
      {form.gift === 'keep' && (
        <Field
          accessibilityLabel={t('mobile.pos2.returns.gift_note_placeholder')}
          placeholder={t('mobile.pos2.returns.gift_note_placeholder')}
          value={form.giftNote}
          onChangeText={(giftNote) => set({ giftNote })}
          multiline
        />
      )}
    </FormSection>
  );
}

type RefundProps = Props & {
  /** Null: the server finds out. */
  refund: number | null;
  exchange: boolean;
  setExchange: (on: boolean) => void;
};

export function Refund({ form, set, refund, exchange, setExchange }: RefundProps) {
  const { t } = useTranslation();
  return (
    <FormSection icon="cash-refund" title={t('mobile.pos2.returns.refund_method')}>
      <DocDateField doc="sale_return" value={form.day} onChange={(day) => set({ day })} />
      <ChoiceChips
        options={REFUND_METHODS}
        selected={form.method}
        onSelect={(method) => set({ method })}
        labelOf={(method) => t(`mobile.pos2.returns.method_${method}`)}
      />
      <Text style={kit.muted}>{t(`mobile.pos2.returns.method_${form.method}_hint`)}</Text>
      <Field
        label={t('mobile.pos2.returns.reason')}
        placeholder={t('mobile.pos2.returns.reason_placeholder')}
        value={form.reason}
        onChangeText={(reason) => set({ reason })}
        multiline
      />
      <ToggleRow
        title={t('mobile.pos2.returns.exchange')}
        subtitle={t('mobile.pos2.returns.exchange_sub')}
        value={exchange}
        onChange={setExchange}
      />
      {refund !== null && <Pair label={t('mobile.pos2.returns.refund_total')} value={money(refund)} bold="both" />}
    </FormSection>
  );
}
