/*
 * Lets a form choose one customer: typed text is looked up on the server, the matches are listed
 * under the box, and a tap hands id and name to the parent. The parent owns the choice through
 * `value` and `onPick`; only the typed text lives here. While `value` is set, a card with the name
 * takes the place of the box and the lookup key is null.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { FieldLabel, SearchBox } from '@/ui/form';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { lookupCustomers } from './lookup';

export type PickedCustomer = { id: string; name: string };
type Props = {
  label: string;
  required?: boolean;
  value: PickedCustomer | null;
  /**
   * Gets null when the cross on the card is pressed, which brings the box back once the parent has
   * stored it.
   */
  onPick: (customer: PickedCustomer | null) => void;
  initialQuery?: string;
  disabled?: boolean;
};
/**
 * Caps the rows drawn, not the rows asked for: of an answer of 25 the first 10 are shown, with no
 * hint of the rest.
 */
const MOST = 10;

/** A form field that finds one customer on the server. */
export function CustomerSearch({ label, required, value, onPick, initialQuery = '', disabled }: Props) {
  const { t } = useTranslation();
  // `initialQuery` counts on the first render alone; a later change of the prop does not reach the
  // box.
  const [query, setQuery] = useState(initialQuery);
  // Trimmed length decides, so " a " asks nothing and "ab" does. The spinner, the error and the
  // empty notice hang on it too.
  const asks = !value && query.trim().length >= 2;
  const { data, error, busy } = useAnswer(() => lookupCustomers(query), asks ? query : null, { keep: true });
  return (
    <View style={styles.field}>
      <FieldLabel required={required}>{label}</FieldLabel>
      {value ? (
        <View style={[kit.card, kit.row, styles.picked]}>
          <Icon name="account-check-outline" size={22} color={colors.primary} />
          <Text style={[kit.title, kit.fill]} numberOfLines={2}>
            {value.name}
          </Text>
          {!disabled && (
            <Tap name={t('mobile.crm2.clear')} onPress={() => onPick(null)} style={styles.clear}>
              <Icon name="close-circle" size={22} color={colors.textMuted} />
            </Tap>
          )}
        </View>
      ) : (
        <SearchBox
          inset
          placeholder={t('crm.deal.pick_customer')}
          value={query}
          onChangeText={setQuery}
          editable={!disabled}
        />
      )}
      {asks && busy && <ActivityIndicator color={colors.primary} />}
      {asks && error && <Text style={kit.error}>{t('mobile.crm.load_error')}</Text>}
      {(data ?? []).slice(0, MOST).map((row, i) => (
        <InnerRow
          key={row.customer_id}
          first={i === 0}
          lines={1}
          title={[row.customer_no, row.name].filter(Boolean).join(' · ')}
          sub={row.phone ?? undefined}
          onPress={
            disabled
              ? undefined
              : () => {
                  // Without this, the old text would stand in the box again after the pick is
                  // cleared.
                  setQuery('');
                  onPick({ id: row.customer_id, name: row.name });
                }
          }
        />
      ))}
      {asks && !busy && !error && data?.length === 0 && (
        <Text style={kit.muted}>{t('mobile.crm2.no_customer_found')}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: 8 },
  picked: { paddingHorizontal: 14, minHeight: 50 },
  clear: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
});
