import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ToggleRow } from '@/ui/form';
import { money, qty } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { SettlementLine } from '../settlements';
import { StepRow } from './lineCard';
import type { LineDraft } from './lines';
import { type CardProps, placeOf, WarehouseField, type Warehouses } from './paymentCard';
import { useUnits } from './resultCard';

/** Whether goods are sent for what was sold. */
export function RefillHead({ settlement, form, editable, onChange }: CardProps) {
  const { t } = useTranslation();
  const { refill_locked = false } = settlement;
  return (
    <>
      <SectionLabel>{t('mobile.dist.refill_title')}</SectionLabel>
      {editable && (
        <Panel>
          <ToggleRow
            title={t('dist.refill.tick')}
            subtitle={refill_locked ? t('mobile.dist.refill_locked') : undefined}
            value={form.refills || refill_locked}
            onChange={(refills) => onChange({ refills })}
            disabled={refill_locked}
          />
        </Panel>
      )}
    </>
  );
}

type RowProps = {
  line: SettlementLine;
  /** What was typed; empty: as much as was sold. */
  extra: string;
  sold: number;
  refill: number;
  /** The company's rule or the state of the settlement fixes the quantity. */
  fixed: boolean;
  byRule: boolean;
  onChange: (id: string, change: Partial<LineDraft>) => void;
};

export function RefillRow({ line, extra, sold, refill, fixed, byRule, onChange }: RowProps) {
  const { t } = useTranslation();
  const name = line.product_name || '—';
  return (
    <Panel pad={10} edge={refill > 0 ? colors.primary : undefined}>
      <StepRow
        label={name}
        sub={t(byRule ? 'mobile.dist.refill_line_locked' : 'mobile.dist.refill_line', { sold: qty(sold) })}
      >
        {fixed ? (
          <Text style={kit.amount}>{qty(refill)}</Text>
        ) : (
          <Stepper
            name={`${t('mobile.dist.refill_title')}: ${name}`}
            value={extra === '' ? qty(sold) : extra.trim()}
            placeholder="0"
            onChange={(text) => onChange(line.id, { extra: text || ' ' })}
          />
        )}
      </StepRow>
    </Panel>
  );
}

/** What is sent in all, and from where. */
export function RefillFoot(p: CardProps & { warehouses: Warehouses }) {
  const { t } = useTranslation();
  const units = useUnits();
  const { settlement: s, form, shown, editable, onChange } = p;
  const on = form.refills || s.refill_locked === true;
  const some = shown.refilled > 0;
  if (!some && !s.extra_placement_no && !s.refill_warning && !(editable && on)) return null;
  return (
    <Panel edge={on && some ? colors.primary : undefined}>
      {some && (
        <Pair
          label={t('mobile.dist.refill_new')}
          value={`${units(shown.refilled)} · ${money(shown.refillValue)}`}
          bold="both"
          color={colors.primary}
        />
      )}
      {editable && on && some && (
        <WarehouseField
          title={t('cons.settle.extra_wh')}
          warehouses={p.warehouses}
          known={placeOf(s.extra_source_location_id, s.extra_source_location_name)}
          value={form.source}
          onChange={(source) => onChange({ source })}
        />
      )}
      {!editable && some && s.extra_source_location_name && (
        <Pair label={t('cons.settle.extra_wh')} value={s.extra_source_location_name} none="hide" />
      )}
      {editable && on && <Text style={kit.muted}>{t('mobile.dist.refill_note')}</Text>}
      {s.extra_placement_no && (
        <Text style={kit.text}>
          {`${t('dist.refill.doc', { no: s.extra_placement_no })} · ${codeText('dist.place_status.', s.extra_placement_status ?? 'posted')}`}
        </Text>
      )}
      {s.refill_warning && (
        <Text style={{ color: colors.warning }}>{t('dist.refill.cut', { items: s.refill_warning })}</Text>
      )}
    </Panel>
  );
}
