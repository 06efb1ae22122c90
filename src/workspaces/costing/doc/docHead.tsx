import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { FormSection } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { CostDoc, CostDocKind, CostMethod } from '../costing';
import { KINDS } from '../docList';
import { statusBadge } from '../format';
import { Amber, MethodChips, MethodPill, PeriodField } from '../pieces';

type Props = {
  doc: CostDoc;
  kind: CostDocKind;
  editable: boolean;
  onMethod: (method: CostMethod) => void;
  onDate: (day: string) => void;
};

/** What the document changes, for which goods, and from when on. */
export function DocHead({ doc, kind, editable, onMethod, onDate }: Props) {
  const { t } = useTranslation();
  const { icon, texts } = KINDS[kind];
  const { doc_no, doc_date, status, category } = doc;
  const all = t(kind === 'method' ? 'mobile.inv2.cost.md.company_default' : 'mobile.inv2.cost.sq.all_std');
  const dateLabel = t(kind === 'method' ? 'mobile.inv2.cost.md.date' : 'mobile.inv2.cost.sq.effective');
  return (
    <FormSection icon={icon} title={`${t(`mobile.inv2.cost.${texts}.title`)} ${doc_no ?? ''}`}>
      <Pill {...statusBadge(status, t)} />
      <Pair
        stacked
        label={t('mobile.inv2.cost.md.for')}
        value={category ? `${t('mobile.inv2.cost.doc.category')}: ${category}` : all}
      />
      {kind === 'method' && <Methods doc={doc} editable={editable} onMethod={onMethod} />}
      {editable ? (
        <PeriodField label={dateLabel} value={doc_date} onChange={(day) => day && day !== doc_date && onDate(day)} />
      ) : (
        <Pair stacked label={dateLabel} value={fmtDate(doc_date)} />
      )}
      {status === 'scheduled' && <Amber>{t('mobile.inv2.cost.md.scheduled_note', { date: fmtDate(doc_date) })}</Amber>}
    </FormSection>
  );
}

function Methods({ doc, editable, onMethod }: Pick<Props, 'doc' | 'editable' | 'onMethod'>) {
  const { t } = useTranslation();
  const { status, old_method, new_method } = doc;
  return (
    <View style={{ gap: 4 }}>
      <Text style={kit.muted}>{t('mobile.inv2.cost.md.old_new')}</Text>
      <View style={[kit.wrap, { alignItems: 'center' }]}>
        {old_method && <MethodPill m={old_method} />}
        <Text style={kit.muted}>→</Text>
        {status !== 'draft' && new_method && <MethodPill m={new_method} />}
        {editable && (
          <MethodChips
            without={old_method}
            value={new_method}
            onChange={(method) => method !== new_method && onMethod(method)}
          />
        )}
      </View>
    </View>
  );
}
