import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined, NONE, serverQty, uom } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, type Tone, toneOf } from '@/ui/theme';
import { CREATABLE, isCreatable, type MrpCreateResult, type MrpSuggestion } from '../mrp';
import { TickRow } from './tickRow';

const TONES: Partial<Record<string, Tone>> = {
  produce: 'purple',
  buy: 'blue',
  transfer: 'teal',
  on_order: 'orange',
  in_stock: 'green',
};
const KEY = 'mobile.mfg2.pln.mrp';

type Props = { suggestion: MrpSuggestion; first: boolean; ticks: boolean; on: boolean; onTick: () => void };

/** How much of a product is needed, when, and where it comes from. */
export function Suggestion({ suggestion: one, first, ticks, on, onTick }: Props) {
  const { t } = useTranslation();
  return (
    <TickRow
      ticks={ticks}
      on={on}
      onTick={isCreatable(one) ? onTick : undefined}
      first={first}
      title={'· '.repeat(Math.max(0, one.level)) + (one.product_name || NONE)}
      subLines={4}
      sub={joined(
        `${serverQty(one.qty)} ${uom(one.uom)}`,
        `${t(`${KEY}.col.need_date`)} ${fmtDate(one.need_date)}`,
        one.start_date && `${t(`${KEY}.col.start_date`)} ${fmtDate(one.start_date)}`,
        one.action === 'buy' && (one.supplier_name || t(`${KEY}.no_supplier`)),
      )}
    >
      <Pill label={codeText(`${KEY}.action.`, one.action)} tone={toneOf(TONES, one.action)} />
    </TickRow>
  );
}

/** What the ticked ones become. */
export function Chosen({ suggestions }: { suggestions: readonly MrpSuggestion[] }) {
  const { t } = useTranslation();
  const of = (action: string) => suggestions.filter((one) => one.action === action);
  const suppliers = new Set(of('buy').map(({ supplier_id }) => supplier_id ?? null)).size;
  return (
    <Panel title={t(`${KEY}.one_click.title`)}>
      {CREATABLE.map((action) => (
        <Text key={action} style={kit.text}>
          {joined(
            `${t(`${KEY}.one_click.${action}`)}: ${of(action).length}`,
            action === 'buy' && suppliers > 0 && t(`${KEY}.one_click.suppliers`, { count: suppliers }),
          )}
        </Text>
      ))}
      <Text style={kit.muted}>{t(`${KEY}.one_click.hint`)}</Text>
    </Panel>
  );
}

type CreatedProps = { result: MrpCreateResult | null; suggestions: readonly MrpSuggestion[] };

/** The documents that were made, and what could not be. */
export function Created({ result, suggestions }: CreatedProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const opens = useMenuAllowed()('/manufacturing/production');
  if (!result) {
    return (
      <Panel title={t(`${KEY}.result.title`)}>
        <Text style={kit.text}>{t(`${KEY}.result.there`)}</Text>
      </Panel>
    );
  }
  const { skipped } = result;
  return (
    <Panel title={t(`${KEY}.result.title`)}>
      {(['production_orders', 'purchase_orders', 'transfers'] as const).map((name) => (
        <Text key={name} style={kit.text}>
          {t(`${KEY}.result.${name}`, { count: result[name] })}
        </Text>
      ))}
      {skipped.length > 0 && (
        <Text style={[kit.strong, { color: colors.warning }]}>
          {t(`${KEY}.result.skipped`, { count: skipped.length })}
        </Text>
      )}
      {skipped.map(({ key, reason }) => (
        <Text key={key} style={kit.muted}>
          {`${suggestions.find((one) => one.key === key)?.product_name || key}: ${codeText(
            `${KEY}.skip.`,
            reason,
            t(`${KEY}.skip.other`),
          )}`}
        </Text>
      ))}
      {opens && result.production_orders > 0 && (
        <Button
          look="soft"
          tone="grey"
          leads
          label={t(`${KEY}.result.open_po`)}
          onPress={() => router.navigate('/manufacturing/production')}
        />
      )}
    </Panel>
  );
}
