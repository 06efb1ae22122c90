import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { money, NONE } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { DecimalField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT } from '@/ui/theme';
import { useAllAdded } from '@/ui/unadded';
import { useFill } from '@/ui/useFill';
import { carTitle } from '../cars';
import { km, PriceField } from '../numbers';
import { type AvtoScrap, closeScrap, patchScrap, SCRAP_DOCS } from '../scraps';
import { isBadMetal, isNewMetal, metalBody, metalForm, type ScrapProps, useManages } from './rules';

type Props = ScrapProps & { scrap: AvtoScrap };

/** Why the car ends, its last papers, and what its metal has brought. */
export function CaseCard({ view, scrap, record }: Props) {
  const { t } = useTranslation();
  const { vehicle } = view;
  const canChange = useManages() && scrap.status === 'open';
  const { form, set, reset } = useFill(view, metalForm, { amount: '', kg: '' });
  const showSaved = (saved: typeof view | null) => {
    if (saved) record.setData(saved); // or the old sums would stand there until the next answer
    reset();
  };
  const saveMetal = () => patchScrap(vehicle.id, metalBody(form));
  const allAdded = useAllAdded(record.refuse);
  const close = async () => {
    if (!allAdded()) return;
    if (isBadMetal(form)) return record.refuse(t('mobile.crm2.bad_number'));
    const yes = t('lifeA.close_scrap');
    if (!(await ask({ title: yes, message: carTitle(vehicle), yes, danger: true }))) return;
    await record.act(
      'close',
      async (now) => {
        if (now.scrap && isNewMetal(form, now.scrap)) await saveMetal(); // afterwards it could not be told any more
        return closeScrap(vehicle.id);
      },
      showSaved,
    );
  };
  return (
    <>
      <Panel title={t('lifeA.reason_and_docs')}>
        <Pair label={t('lifeA.reason')} value={scrap.reason} none="—" />
        <Pair label={t('lifeA.final_km')} value={km(scrap.final_km) || NONE} />
        {SCRAP_DOCS.map((doc) => {
          const done = scrap.documents[doc] === true;
          return (
            <Tap
              key={doc}
              role="checkbox"
              on={done}
              disabled={!canChange || record.busy !== null}
              onPress={() => record.act(`paper ${doc}`, () => patchScrap(vehicle.id, { documents: { [doc]: !done } }))}
              style={s.paper}
            >
              <Icon
                name={done ? 'checkbox-marked' : 'checkbox-blank-outline'}
                size={24}
                color={TINT[done ? 'green' : 'orange'].fg}
              />
              <Text style={[kit.text, kit.fill]}>{codeText('lifeA.doc_', doc)}</Text>
            </Tap>
          );
        })}
        {canChange ? (
          <Locked on={record.busy !== null}>
            {numberOf(scrap.metal_amount) > 0 && isNewMetal(form, scrap) && (
              // What is typed replaces it, and may be a colleague's.
              <Pair label={t('lifeA.metal_amount')} value={money(scrap.metal_amount)} />
            )}
            <View style={s.metal}>
              <View style={s.field}>
                <PriceField
                  label={t('lifeA.metal_amount')}
                  value={form.amount}
                  onChange={(amount) => set({ amount })}
                />
              </View>
              <View style={s.field}>
                <DecimalField label={t('lifeA.metal_kg')} value={form.kg} onChange={(kg) => set({ kg })} />
              </View>
            </View>
            <Button
              look="soft"
              label={t('common.save')}
              busy={record.busy === 'metal'}
              disabled={isBadMetal(form)}
              onPress={() => record.act('metal', saveMetal, showSaved)}
            />
          </Locked>
        ) : (
          <Pair label={t('lifeA.metal_amount')} value={money(scrap.metal_amount)} />
        )}
      </Panel>
      {canChange && (
        <Button
          size="l"
          look="line"
          tone="red"
          label={t('lifeA.close_scrap')}
          busy={record.busy === 'close'}
          onPress={close}
        />
      )}
    </>
  );
}

const s = StyleSheet.create({
  paper: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44 },
  metal: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', gap: 10 },
  field: { flexGrow: 1, flexShrink: 1, flexBasis: 120 },
});
