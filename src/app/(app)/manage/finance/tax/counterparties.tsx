import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox, ToggleRow } from '@/ui/form';
import { joined, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import {
  fetchTaxCounterparties,
  PARTY_KINDS,
  type PartyKind,
  type TaxCounterparty,
} from '@/workspaces/tax/counterparties';
import { PartySheet } from '@/workspaces/tax/counterparty/partySheet';

/** Vendors and customers as the tax reports see them. */
export default function TaxCounterparties() {
  const { t } = useTranslation();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const [kind, setKind] = useState<PartyKind>('supplier');
  const [typed, setTyped] = useState('');
  const [problems, setProblems] = useState(false);
  const [open, setOpen] = useState<{ kind: PartyKind; party: TaxCounterparty } | null>(null);
  const q = useDebounced(typed.trim());
  const { data, error, refreshing, reload } = useFresh(() => fetchTaxCounterparties(kind, q, problems), {
    question: kind,
    watch: `${q} ${problems}`,
  });
  return (
    <>
      <ListFrame
        items={data}
        keyOf={(party) => party.id}
        row={(party) => <Party party={party} onPress={edits ? () => setOpen({ kind, party }) : undefined} />}
        head={
          <>
            <ChipSet
              tabs
              look="segment"
              options={PARTY_KINDS}
              value={kind}
              onChange={setKind}
              labelOf={(one) => t(`tax.cp_kind.${one}`)}
            />
            <SearchBox placeholder={t('mobile.ui.search')} value={typed} onChangeText={setTyped} />
            <ToggleRow title={t('tax.only_problems')} value={problems} onChange={setProblems} />
          </>
        }
        error={error}
        errorAbove
        empty={t('mobile.tax4.no_counterparties')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      />
      {open && (
        <PartySheet
          {...open}
          onClose={() => setOpen(null)}
          onSaved={() => {
            setOpen(null);
            reload();
          }}
        />
      )}
    </>
  );
}

function Party({ party, onPress }: { party: TaxCounterparty; onPress?: () => void }) {
  const { t } = useTranslation();
  const { name, voen, voen_valid, party_type, vat_payer, related_party } = party;
  const isBad = !!voen && !voen_valid;
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }]}>
      <Text style={kit.strong}>{name}</Text>
      <Text style={[kit.muted, isBad && { color: colors.danger }]}>
        {joined(`VÖEN: ${voen || NONE}`, isBad && t('mobile.tax4.voen_bad'))}
      </Text>
      <View style={kit.wrap}>
        <Pill label={codeText('tax.party.', party_type)} tone="blue" />
        <Pill
          label={`${t('tax.vat_payer')}: ${t(vat_payer ? 'common.yes' : 'common.no')}`}
          tone={vat_payer ? 'green' : 'grey'}
        />
        {related_party && <Pill label={t('tax.related_party')} tone="purple" />}
      </View>
    </Tap>
  );
}
