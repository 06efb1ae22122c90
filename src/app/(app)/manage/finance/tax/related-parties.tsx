import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { joined, money, NONE } from '@/ui/format';
import { YearStepper } from '@/ui/monthPicker';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { fetchRelatedParties, relatedPartiesPath } from '@/workspaces/tax/counterparties';
import { PeriodPage, useYear } from '@/workspaces/tax/periodPage';

/** A year's dealings with parties that are related to the company. */
export default function RelatedParties() {
  const { t } = useTranslation();
  const router = useRouter();
  const [year, setYear] = useYear();
  const report = useFresh(() => fetchRelatedParties(year), { question: String(year) });
  return (
    <PeriodPage
      report={report}
      stepper={<YearStepper year={year} onChange={setYear} />}
      files={{ path: relatedPartiesPath(year), name: `elaqeli-terefler-${year}` }}
      head={<Text style={kit.muted}>{t('tax.rp_hint')}</Text>}
      foot={
        <Tap role="link" onPress={() => router.navigate('/manage/finance/tax/counterparties')}>
          <Text style={kit.link}>{t('tax.counterparties_title')}</Text>
        </Tap>
      }
    >
      {({ rows, total }) => (
        <Panel>
          {rows.length === 0 && <Text style={kit.muted}>{t('tax.no_related')}</Text>}
          {rows.map(({ kind, party_id, name, voen, documents, amount }) => (
            <Pair
              key={`${kind} ${party_id}`}
              bold="value"
              label={name}
              sub={joined(codeText('tax.kind.', kind), `VÖEN ${voen ?? NONE}`, `${t('tax.documents')}: ${documents}`)}
              value={money(amount)}
            />
          ))}
          <Pair line="above" bold="both" label={t('tax.total')} value={money(total)} />
        </Panel>
      )}
    </PeriodPage>
  );
}
