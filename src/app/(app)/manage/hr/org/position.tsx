/*
 * Edits a position, or creates one when the route has no id. The position is picked from the
 * fetched list, edited as form values and sent through positionBody. The salary band depends on
 * the seesPay right in three places that must agree: the check of its numbers, the body that is
 * sent and the section that is drawn.
 */
import { useTranslation } from 'react-i18next';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { DigitField, MoneyField } from '@/ui/numberField';
import { isBadAmount } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { useStaffRights } from '@/workspaces/hr/employee/rights';
import { hrErr } from '@/workspaces/hr/errors';
import { CodeField, DepartmentField } from '@/workspaces/hr/org/fields';
import { NEW_POSITION, positionBody, positionForm } from '@/workspaces/hr/org/forms';
import { fetchPositions, savePosition } from '@/workspaces/hr/organisation';

export default function PositionScreen() {
  const { id } = useParams();
  // The key ties the form state to one position, so a changed id starts over with that position's
  // values.
  return <PositionForm key={id} id={id} />;
}

function PositionForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  // The two rights are independent: writes enables saving and seesPay reveals the band. Somebody
  // may therefore edit a position without seeing its pay, or see the pay without being able to
  // save.
  const { writes, seesPay } = useStaffRights();
  const close = useClose('/manage/hr/org');
  // Without an id there is nothing to fetch, and the form opens with the values of NEW_POSITION.
  const record = useForm(id ? () => fromList(fetchPositions(), id) : null, positionForm, NEW_POSITION, {
    errorText: hrErr,
  });
  const { form, set } = record;
  useHeader({ title: id ? form.title || t('mobile.hr2.w.positions') : t('mobile.hr2.w.new_position') });
  // The band is checked only for those who see it, since nobody could correct a number in a hidden
  // field. The request callback receives now from act, and positionBody gets it along with
  // seesPay, so the body can take more into account than the form alone. Passing the form by
  // itself would hide from positionBody that the band was never shown.
  const save = () =>
    seesPay && isBadAmount(form.least, form.most)
      ? record.refuse(t('mobile.crm2.bad_number'))
      : record.act('save', (now) => savePosition(id, positionBody(form, now, seesPay)), close);
  // Saving needs the right to write plus a code and a title that aren't blank. Department,
  // headcount and the band don't hold it back.
  return (
    <FormScreen
      record={record}
      saveLabel={t('common.save')}
      disabled={!writes || !form.code.trim() || !form.title.trim()}
      onSave={save}
    >
      <FormSection icon="briefcase-outline" title={t('mobile.hr2.w.positions')}>
        <CodeField value={form.code} onChange={(code) => set({ code })} />
        <Field required label={t('mobile.hr2.w.title')} value={form.title} onChangeText={(title) => set({ title })} />
        <DepartmentField
          title={t('mobile.hr2.w.department')}
          value={form.department}
          onChange={(department) => set({ department })}
        />
        <DigitField
          label={t('mobile.hr2.w.headcount')}
          value={form.headcount}
          onChange={(headcount) => set({ headcount })}
        />
        <ToggleRow title={t('mobile.hr2.w.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
      {seesPay && (
        <FormSection icon="cash" title={t('mobile.hr2.w.salary_band')}>
          <MoneyField
            comma="first"
            label={t('mobile.hr2.w.salary_min')}
            value={form.least}
            onChange={(least) => set({ least })}
          />
          <MoneyField
            comma="first"
            label={t('mobile.hr2.w.salary_max')}
            value={form.most}
            onChange={(most) => set({ most })}
          />
        </FormSection>
      )}
    </FormScreen>
  );
}
