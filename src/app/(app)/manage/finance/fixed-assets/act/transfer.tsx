import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field, ToggleRow } from '@/ui/form';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { ActDate, ActForm, actScreen, useAct } from '@/workspaces/assets/act/act';
import { transferFaAsset } from '@/workspaces/assets/acts';
import type { FixedAsset } from '@/workspaces/assets/assets';
import { FaField } from '@/workspaces/assets/kit';

const START = { date: '', location: '', responsible: '', other: false, department: '', reason: '' };
const toForm = (asset: FixedAsset) => ({ department: asset.cost_center_id ?? '' });

/** Gives an asset another place, person or department. */
function Transfer({ id }: { id: string }) {
  const { t } = useTranslation();
  const act = useAct(id, START, { toForm });
  const { form, set, data: asset } = act;
  const { location, responsible, other, department, reason } = form;
  const otherDepartment = other && department !== (asset?.cost_center_id ?? '');

  const save = () => {
    const body = {
      transfer_date: act.dayNow(),
      location_id: location || null,
      responsible_employee_id: responsible || null,
      change_cost_center: other,
      cost_center_id: (other ? department : asset?.cost_center_id) || null,
      reason: reason.trim(),
    };
    return act.send(() => transferFaAsset(id, body));
  };
  return (
    <ActForm
      act={act}
      icon="swap-horizontal"
      hint={t('mobile.fa3.transfer_hint')}
      label={t('mobile.fa3.transfer_confirm')}
      onSave={save}
      ready={!!reason.trim() && (!!location || !!responsible || otherDepartment)}
      above={
        <Panel title={t('mobile.fa3.now')}>
          <Pair none="—" label={t('mobile.fa3.location')} value={asset?.location} />
          <Pair none="—" label={t('mobile.fa3.responsible')} value={asset?.responsible} />
          <Pair none="—" label={t('mobile.fa3.cost_center')} value={asset?.cost_center} />
        </Panel>
      }
    >
      <ActDate act={act} label={t('mobile.fa3.transfer_date')} />
      <FaField
        from="locations"
        title={t('mobile.fa3.new_location')}
        none={t('mobile.fa3.unchanged')}
        only={(one) => one.id !== asset?.location_id}
        value={location}
        onChange={(id) => set({ location: id })}
      />
      <FaField
        from="employees"
        title={t('mobile.fa3.new_responsible')}
        none={t('mobile.fa3.unchanged')}
        only={(one) => one.id !== asset?.responsible_employee_id}
        value={responsible}
        onChange={(id) => set({ responsible: id })}
      />
      <ToggleRow
        title={t('mobile.fa3.dept_other')}
        subtitle={t('mobile.fa3.dept_changes')}
        value={other}
        onChange={(on) => set({ other: on })}
      />
      {other && (
        <FaField
          from="cost_centers"
          title={t('mobile.fa3.cost_center')}
          none={t('mobile.fa3.none')}
          own={department === asset?.cost_center_id ? asset.cost_center : null}
          value={department}
          onChange={(id) => set({ department: id })}
        />
      )}
      <Field
        multiline
        required
        label={t('mobile.fa3.reason_label')}
        value={reason}
        onChangeText={(text) => set({ reason: text })}
      />
      <Text style={kit.muted}>
        {t(otherDepartment ? 'mobile.fa3.transfer_posting_dept' : 'mobile.fa3.transfer_no_posting')}
      </Text>
    </ActForm>
  );
}

export default actScreen(Transfer);
