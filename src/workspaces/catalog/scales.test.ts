import { signInAs, startCompany } from 'demo/testing';
import { initI18n } from '@/i18n/i18n';
import { newPhone } from '@/platform/twins/phone';
import {
  chosenFirst,
  countPlus,
  groupDraft,
  hasPluCodes,
  newScale,
  noPlu,
  offeredFormats,
  offeredProducts,
  placeOf,
  pluBody,
  pluDraft,
  type ScaleDraft,
  scaleBody,
  scaleDraft,
  scaleFault,
  withDepartment,
} from './scale/drafts';
import {
  connectionText,
  createScale,
  createScaleGroup,
  deleteScaleGroup,
  fetchEnabledPluFormats,
  fetchPluItems,
  fetchScale,
  fetchScaleGroups,
  fetchScales,
  fetchSyncHistory,
  loadGroupForm,
  loadScales,
  patchPlu,
  type Scale,
  saveScaleGroup,
  scaleExportPath,
  scheduleText,
  syncTone,
} from './scales';

const lan: ScaleDraft = { ...newScale, name: 'Ət', location_id: 'shop', ip_address: '10.0.0.5', port: '4001' };
const serial: ScaleDraft = { ...lan, connection_type: 'RS232', port: '', com_port: 'COM3', baud_rate: '9600' };

test.each<[string, ScaleDraft, string | null]>([
  ['is complete', lan, null],
  ['has no name', { ...lan, name: ' ' }, 'required'],
  ['has no place', { ...lan, location_id: null }, 'required'],
  ['has no address', { ...lan, ip_address: ' ' }, 'lan_requires_ip_port'],
  ['has port 0', { ...lan, port: '0' }, 'port_range'],
  ['has the first port', { ...lan, port: '1' }, null],
  ['has the last port', { ...lan, port: '65535' }, null],
  ['has a port beyond the last', { ...lan, port: '65536' }, 'port_range'],
  ['has no speed', { ...serial, baud_rate: '' }, 'serial_requires_com_baud'],
  ['is too slow', { ...serial, baud_rate: '1199' }, 'baud_range'],
  ['is as slow as can be', { ...serial, baud_rate: '1200' }, null],
  ['is as fast as can be', { ...serial, baud_rate: '921600' }, null],
  ['is too fast', { ...serial, baud_rate: '921601' }, 'baud_range'],
  ['is on USB and needs nothing', { ...lan, connection_type: 'USB', ip_address: '', port: '' }, null],
  ['is on USB with a wrong port from before', { ...lan, connection_type: 'USB', port: '0' }, 'port_range'],
])('a scale that %s', (_, draft, fault) => {
  expect(scaleFault(draft)).toBe(fault);
});

test('what was typed for another connection is sent along, empty texts are nothing', () => {
  expect(scaleBody({ ...lan, connection_type: 'USB', name: ' Ət ', brand: ' ' })).toEqual({
    name: 'Ət',
    location_id: 'shop',
    brand: null,
    model: null,
    connection_type: 'USB',
    ip_address: '10.0.0.5',
    port: 4001,
    com_port: null,
    baud_rate: null,
    scale_group_id: null,
    sync_schedule: 'manual',
    active: true,
  });
});

test.each<[Partial<Scale>, string]>([
  [{ connection_type: 'LAN', ip_address: '10.0.0.5', port: 4001 }, 'LAN 10.0.0.5:4001'],
  [{ connection_type: 'LAN', ip_address: null, port: null }, 'LAN :'],
  [{ connection_type: 'RS232', com_port: 'COM3', baud_rate: 9600 }, 'RS232 COM3@9600'],
  [{ connection_type: 'USB', ip_address: '10.0.0.5', port: 4001 }, 'USB'],
])('the connection %j reads "%s"', (scale, text) => {
  expect(connectionText(scale as Scale)).toBe(text);
});

test('codes that the app does not know show as they are, and a sync of that kind as failed', async () => {
  await initI18n();
  expect([scheduleText('hourly'), scheduleText('weekly')]).toEqual(['Saatda bir dəfə', 'weekly']);
  expect(['success', 'partial', 'in_progress', 'failed', 'lost'].map(syncTone)).toEqual([
    ...['green', 'orange', 'grey', 'red', 'red'],
  ]);
});

test('a department stands once in a group, letter by letter', () => {
  expect(withDepartment(['Meyvə'], ' meyvə ')).toEqual(['Meyvə', 'meyvə']);
  expect(withDepartment(['Meyvə'], 'Meyvə ')).toBeNull();
  expect(withDepartment([], '  ')).toBeNull();
});

test('something new stands in the first open place, if there is one', () => {
  const places = [false, true, true].map((active, i) => ({ id: String(i), name: '', active }));
  expect(placeOf(null, true, places)).toBe('1');
  expect(placeOf('2', true, places)).toBe('2');
  expect([placeOf(null, true, places.slice(0, 1)), placeOf(null, false, places)]).toEqual([null, null]);
});

test.each([
  ['00012', '7', true],
  ['', ' ', true],
  ['12a', '', false],
  ['', '12 3', false],
])('the codes "%s" and "%s"', (plu_code, scale_product_code, right) => {
  expect(hasPluCodes(pluBody({ ...noPlu, plu_code, scale_product_code }))).toBe(right);
});

test.each([
  [[], ['terezi', 'cas', 'turk_terezi']],
  [
    ['turk_terezi', 'cas', 'other'],
    ['cas', 'turk_terezi'],
  ],
  [['other'], []],
])('a company with the formats %j is offered %j', (enabled, offered) => {
  expect(offeredFormats(enabled).map(({ id }) => id)).toEqual(offered);
});

describe('with the server', () => {
  let company: ReturnType<typeof startCompany>;
  beforeEach(async () => {
    newPhone();
    company = startCompany({ products: 200 });
    await signInAs(company, 'owner');
  });

  test('the scales come without the names and the failures that could not be read', async () => {
    const all = await loadScales();
    expect(all.rows[0]).toMatchObject({ place: 'Nərimanov mağazası', group: 'Ət və pendir piştaxtası' });
    expect(all.failed).toBe(2);
    for (const match of ['/scales/groups', '/locations', '/scales/sync-history'])
      company.faults.next({ kind: 'status', status: 500, match });
    const bare = await loadScales();
    expect(bare.rows.map(({ place, group }) => place ?? group)).toEqual(all.rows.map(() => undefined));
    expect(bare.failed).toBe(0);
    company.faults.next({ kind: 'status', status: 500, match: '/scales' });
    await expect(loadScales()).rejects.toThrow();
  });

  test('a scale goes into a new group and stays when the group is deleted', async () => {
    await createScaleGroup({
      ...groupDraft((await fetchScaleGroups())[0]),
      location_id: company.tables.locations[0].id,
    });
    const [group] = await fetchScaleGroups();
    const draft = { ...lan, location_id: group.location_id, scale_group_id: group.id };
    await createScale(scaleBody(draft));
    await expect(createScale(scaleBody(draft))).rejects.toMatchObject({ code: 'duplicate_scale_name' });
    const [{ id }] = await fetchScales();
    expect(scaleDraft(await fetchScale(id))).toEqual(draft);
    await deleteScaleGroup(group.id);
    expect(await fetchScale(id)).toMatchObject({ scale_group_id: null });
  });

  test('a product that is not offered any more stays in its group', async () => {
    const before = (await fetchScaleGroups())[0];
    const [gone] = before.product_ids;
    const item = (await fetchPluItems()).find((one) => one.product_id === gone)!;
    await patchPlu(gone, pluBody({ ...pluDraft(item), active_for_scale: false }));
    const { group, items } = await loadGroupForm(before.id);
    const offered = offeredProducts(items);
    expect(offered.some((one) => one.product_id === gone)).toBe(false);
    expect(chosenFirst(offered, before.product_ids)[0].product_id).toBe(before.product_ids[1]);
    await saveScaleGroup(before.id, { ...before, ...groupDraft(group!), location_id: before.location_id });
    expect((await fetchScaleGroups())[0].product_ids).toEqual(before.product_ids);
  });

  test('a product with new scale data waits until the file of its scale is downloaded', async () => {
    const [scale] = await fetchScales();
    const items = await fetchPluItems();
    const meat = items.find((one) => one.scale_department === 'Ət' && one.scale_sync_status === 'synced')!;
    const { pending } = countPlus(items);
    await patchPlu(meat.product_id, pluBody({ ...pluDraft(meat), scale_product_code: '', scale_label_name: ' Quzu ' }));
    const changed = await fetchPluItems();
    expect(countPlus(changed)).toEqual({ ready: countPlus(items).ready - 1, pending: pending + 1 });
    const now = changed.find((one) => one.product_id === meat.product_id);
    expect(now).toMatchObject({ scale_product_code: null, scale_label_name: 'Quzu', scale_sync_status: 'pending' });

    const history = (await fetchSyncHistory(scale.id)).length;
    const token = company.sessions.open(company.people[0]).access_token;
    const url = `http://company.test/api${scaleExportPath(scale.id)}`;
    await company.fetch(new Request(url, { headers: { Authorization: `Bearer ${token}` } }));
    const [newest, ...older] = await fetchSyncHistory(scale.id);
    expect([newest.sync_type, older.length]).toEqual(['manual_export', history]);
    const after = (await fetchPluItems()).find((one) => one.product_id === meat.product_id);
    expect(after?.scale_sync_status).toBe('synced');
  });

  test('settings without formats, or that can not be read, name none', async () => {
    expect(await fetchEnabledPluFormats()).toEqual([]);
    company.tables.settings[0].plu_enabled_formats = ['cas'];
    expect(await fetchEnabledPluFormats()).toEqual(['cas']);
    company.faults.next({ kind: 'status', status: 500, match: '/settings' });
    expect(await fetchEnabledPluFormats()).toEqual([]);
  });
});
