import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { kit } from '@/ui/styles';
import { useWorking } from '@/ui/working';
import { useDeliveryText } from '@/workspaces/delivery/text';
import { MarkupRulesTab } from '@/workspaces/delivery/wholesale/rulesTab';
import { SettingsTab } from '@/workspaces/delivery/wholesale/settingsTab';

const TABS = ['settings', 'rules'] as const;

export default function DeliverySettingsScreen() {
  const { dl } = useDeliveryText();
  const working = useWorking();
  const [tab, setTab] = useState<(typeof TABS)[number]>('settings');
  return (
    <View style={kit.page}>
      <View style={s.tabs}>
        <ChipSet
          options={TABS}
          value={tab}
          onChange={setTab}
          labelOf={(one) => dl(one === 'settings' ? 'settings_title' : 'rules')}
          look="segment"
          tabs
          disabled={working}
        />
      </View>
      {tab === 'settings' ? <SettingsTab /> : <MarkupRulesTab />}
    </View>
  );
}

const s = StyleSheet.create({ tabs: { paddingHorizontal: 16, paddingVertical: 8 } });
