import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchCostCenters } from '@/core/company/dimensions';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { money } from '@/ui/format';
import { ListField, orNone } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import type { useLines } from '@/ui/useLines';
import { type ExpenseForm, netOf, newShare, type Share, splitOf } from './form';

const fetchCenters = orNone(fetchCostCenters);

type Choice = Pick<ComponentProps<typeof ListField>, 'list' | 'options'>;
type Props = {
  form: ExpenseForm;
  split: ReturnType<typeof useLines<Share>>;
  /** Null for a company that has none. */
  campaigns: Choice | null;
};

/** The parts of the amount that cost centres bear. */
export function CostSplit({ form, split, campaigns }: Props) {
  const { t } = useTranslation();
  const centers = useFresh(fetchCenters, { focus: false });
  const { lines } = split;
  const [net, sum] = [netOf(form), splitOf(lines)];
  const centerChoice = (centers.error || (centers.data?.length ?? 0) > 0) && {
    list: centers,
    options: [{ id: null, label: '—' }, ...(centers.data ?? [])],
  };
  return (
    <View style={styles.list}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]} accessibilityRole="header">
          {t('mobile.fin2.xe.by_cost_center')}
        </Text>
        <Button
          size="s"
          look="soft"
          label={`+ ${t('mobile.fin2.xe.line')}`}
          onPress={() => split.change((all) => [...all, newShare()])}
        />
      </View>
      {lines.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.xe.no_split')}</Text>}
      {lines.map((share, i) => (
        <ShareFields
          key={share.key}
          no={i + 1}
          share={share}
          net={net}
          centers={centerChoice || null}
          campaigns={campaigns}
          ad={form.ad.trim()}
          onChange={(change) => split.patch(share.key, change)}
          onRemove={() => split.remove(share.key)}
        />
      ))}
      {lines.length > 0 &&
        (sum === net ? (
          <Text style={kit.muted}>{t('mobile.fin2.xe.split_sum', { sum: money(sum), net: money(net) })}</Text>
        ) : (
          <ErrorLine text={`${t('mobile.fin2.err.split_mismatch')} (${money(sum)} / ${money(net)})`} />
        ))}
    </View>
  );
}

type ShareProps = {
  no: number;
  share: Share;
  net: number;
  centers: Choice | null;
  campaigns: Choice | null;
  /** The document's own advertisement, which counts where the part names none. */
  ad: string;
  onChange: (change: Partial<Share>) => void;
  onRemove: () => void;
};

function ShareFields({ no, share, net, centers, campaigns, ad, onChange, onRemove }: ShareProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.share}>
      <View style={kit.row}>
        <Text style={[kit.strong, styles.no]}>
          {no}.{net > 0 ? ` ${Math.round((netOf(share) / net) * 100)}%` : ''}
        </Text>
        <View style={kit.fill}>
          <MoneyField
            accessibilityLabel={`${t('mobile.expense.amount')} ${no}`}
            placeholder="0.00"
            value={share.amount}
            onChange={(amount) => onChange({ amount })}
          />
        </View>
        <Square icon="trash-can-outline" name={t('common.delete')} color={colors.danger} onPress={onRemove} />
      </View>
      {centers && (
        <ListField
          {...centers}
          title={t('mobile.fin2.xe.cost_center')}
          selectedId={share.center ?? undefined}
          onSelect={(center) => onChange({ center })}
          placeholder={t('mobile.fin2.xe.cost_center')}
        />
      )}
      {campaigns && (
        <>
          <ListField
            {...campaigns}
            title={t('mobile.fin2.exp.campaign')}
            selectedId={share.campaign ?? undefined}
            onSelect={(campaign) => onChange({ campaign })}
            placeholder={t('mobile.fin2.exp.campaign')}
          />
          <Field
            accessibilityLabel={`${t('mobile.fin2.xe.ad')} ${no}`}
            placeholder={ad || t('mobile.fin2.xe.ad')}
            value={share.ad}
            onChangeText={(text) => onChange({ ad: text })}
            maxLength={60}
            autoCapitalize="none"
            autoCorrect={false}
          />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 10 },
  share: { gap: 8, paddingTop: 10, borderTopWidth: 1, borderTopColor: colors.border },
  no: { minWidth: 62 },
});
