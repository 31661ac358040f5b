import { EnglishMessages, type MessageKey } from '../../app/core/messages/en';
import { SimplifiedChineseMessages } from '../../app/core/messages/zhHans';
import type { RouteName } from '../../app/core/routes';
import { makeUnitTarget } from '../../app/mesh/frames/buttonTable';
import { airUnit } from '../../app/home/climate/airUnit.fixture';
import { until, type Person } from '../../e2e/app';
import { lampFirmware, pages, thermostat } from '../../e2e/pages';
import { sceneKey } from '../../sim/mesh/keys';
import { hearLine } from '../../sim/mesh/kinds/serialModule';

const HOLD_MS = 900;

/** What a user does on a page before its picture is taken. Finds texts in the phone's language. */
export class PageActions {
  constructor(
    readonly person: Person,
    private readonly locale: string,
    /** Number of the phone, as several phones share the installation. */
    readonly phone: number,
  ) {}

  t(key: MessageKey): string {
    return (this.locale === 'en-US' ? EnglishMessages : SimplifiedChineseMessages)[key];
  }

  tap(key: MessageKey, role: Parameters<Person['find']>[1] = 'button'): Promise<void> {
    return this.person.page.getByRole(role, { name: this.t(key), exact: true }).last().click();
  }

  hold(name: string): Promise<void> {
    return this.person.find(name).click({ delay: HOLD_MS });
  }

  /** Opens a menu with a long press, and taps an entry. */
  async choose(name: string, entry: MessageKey): Promise<void> {
    await this.hold(name);
    await this.tap(entry, 'menuitem');
  }
}

export interface State {
  route: RouteName;
  /** Only if they differ from those in `pages`. */
  params?: (person: Person) => object;
  touch?(hand: PageActions): Promise<unknown>;
  /** Going back first leads to the page itself. */
  isWithin?: boolean;
}

const boxOf = (phone: number) => `C8:2B:00:00:00:9${phone}`;

async function find(hand: PageActions, kind: MessageKey): Promise<void> {
  await hand.tap('room_details_txt1');
  await hand.tap(kind, 'menuitem');
  await hand.person.find(/^C8/, 'radio').waitFor();
}

async function add(hand: PageActions, model: 'curtain' | 'motionSensor', kind: MessageKey): Promise<void> {
  const btAddr = boxOf(hand.phone);
  hand.person.running.world.unpack({ btAddr, name: '', model, room: 0, groups: [] });
  await find(hand, kind);
  await hand.person.tap(btAddr, 'radio');
  await hand.tap('modal_txt2');
  await hand.person.page.getByRole('textbox').first().waitFor();
}

const eveningOf = ({ running }: Person) => {
  const { sceneId, name, icon, groupId: roomId, quick: isQuick } = running.cloud.home('lakeside')!.scenes.find(scene => scene.name === 'Evening')!;
  return { sceneId, name, icon, roomId, isQuick, router: 1 };
};

/** A new scene with two rows, of which the first is open. */
async function compose(hand: PageActions): Promise<void> {
  await hand.tap('add_devices');
  await hand.person.tap('Ceiling lamp', 'checkbox');
  await hand.person.tap('Light strip', 'checkbox');
  await hand.tap('modal_txt2');
  await hand.person.tap(/^Ceiling lamp/);
}

async function chooseModel(hand: PageActions, model: MessageKey): Promise<void> {
  await hand.person.tap(hand.t('mode'));
  await hand.tap(model, 'radio');
}

/** A bus system with a module of each kind, as an installer sets it up from its list. */
async function furnishBus(hand: PageActions): Promise<void> {
  const { person: { page } } = hand;
  const type = (name: MessageKey, text: string) => page.getByLabel(hand.t(name), { exact: true }).last().fill(text);
  await hand.tap('add_bus_system');
  await type('modal_txt7', 'Garage');
  await hand.tap('modal_txt2');
  await hand.person.tap('Garage');
  await hand.tap('gateway');
  await type('gateway_name', 'Cabinet');
  await type('gateway_id', '1');
  await type('gateway_ip', '192.168.1.70');
  await hand.tap('add_home_txt1');
  for (const [kind, name, id] of [['on_off_module', 'on_off_id', '1'], ['level_module', 'level_id', '2']] as const) {
    await hand.tap('add_module');
    await hand.tap(kind, 'menuitem');
    await hand.tap(kind);
    await type(name, id);
    await hand.tap('add_home_txt1');
    await page.getByLabel(hand.t(name), { exact: true }).waitFor({ state: 'detached' });
  }
}

/** Adds a dynamic scene to the gateway, and starts it. */
function run({ running }: Person): object {
  const { scenes } = running.lan.gateways.get('lakeside')!.services;
  const id = 10100;
  const action = { time: 0, type: 'group', target: '1', action: 'level', parameter: [65535], transitionTime: 0 };
  const aurora = { id, name: 'Northern lights', icon: 3, actionLoopCounter: 2147483647, actionRoundEndTime: 5000, actions: [action] };
  if (!scenes.running.length) {
    scenes.document.advancedScene.push(aurora);
    scenes.control(id, true);
  }
  return {};
}

/** Gives the gateway a timer for devices, and one for a scene. */
function keepTimers({ running }: Person): object {
  const { document } = running.lan.gateways.get('lakeside')!.services.scenes;
  const lamp = (name: string) => `${running.cloud.home('lakeside')!.devices.find(device => device.name === name)!.bdAddr.replaceAll(':', '')}0001`;
  const action = (type: string, target: string, kind: string, ...parameter: number[]) => ({ time: 0, type, target, action: kind, parameter, transitionTime: 0 });
  const morning = [action('single', lamp('Floor lamp'), 'ctl', 52400, 32768, 0), action('single', lamp('Light strip'), 'hsl', 32750, 40000, 65535), action('group', '34', 'level', 65535)];
  const does = [morning, [action('all', '1', 'sceneAuto', 1)]];
  document.advancedScene = does.map((actions, id) => ({ id, name: '', actionLoopCounter: 0, actionRoundEndTime: 5000, actions }));
  document.schedule = [
    { onoff: true, id: 0, name: 'Good morning', dateType: 'week', date: [1, 2, 3, 4, 5], hour: 7, minute: 5, sceneID: 0 },
    { onoff: false, id: 1, name: 'Supper', dateType: 'once', date: [0], hour: 18, minute: 30, sceneID: 1 },
  ];
  return {};
}

/** Gives a socket its own timers, and returns the parameters for their page. */
function withTimers({ running }: Person): object {
  const socket = [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === 'Bookcase')!;
  const timer = { scheduleType: 3, controlTargetType: 3, controlTarget: makeUnitTarget(socket.btAddr, 0), actionPara: 0, actionTransitionTime: 0 };
  socket.units[0].keep('schedule', [
    { ...timer, action: 1, onoff: 1, dayOfWeek: 62, hour: 7, minute: 5 },
    { ...timer, action: 2, onoff: 1, dayOfWeek: 62, hour: 22, minute: 0 },
    { ...timer, action: 1, onoff: 0, dayOfWeek: 74, hour: 18, minute: 30 },
  ]);
  return { controlId: socket.btAddr, unitIndex: 0 };
}

async function copy(hand: PageActions, source: string, target: string): Promise<void> {
  await hand.person.tap(source);
  await hand.person.tap(target, 'radio');
  await hand.tap('modal_txt2');
  await hand.person.find(`${source}, ${target}`).waitFor();
  await hand.tap('modal_txt2');
}

/** One of the rooms to which the project can be copied has a scene. */
function lounge({ running }: Person): object {
  running.cloud.home('lakeside')!.scenes.find(({ name }) => name === 'Reading')!.groupId = 3;
  return { homeUid: 'hillcrest', roomId: 1, roomName: 'Lounge' };
}

const settings = { updateIndex: 0, isUpdateGroup: false, tag: 'Page2', updateMemberCount: 0, version: '61901 2.5', updateApperanceType: 'light', roomId: 1, cid: 32771 };
const more = (btAddr: string, pid: number, tag: string, apperanceType: string) => (
  { btAddr, pid, cid: 32771, appId: 61904, version: '61904 2.4', isLine: 1, isOta: false, tag, apperanceType }
);

async function upgrade(hand: PageActions, end: string | RegExp): Promise<void> {
  await hand.tap('update_firmware');
  await hand.person.sees(end, 30_000);
}

async function offer(hand: PageActions): Promise<void> {
  hand.person.running.catalogue.appUpgrade = { exists: true, downloadUrl: 'https://lumeno.example/app', force: false, major: 1, minor: 3, revision: 0 };
  await hand.tap('app_update_tips1');
  await hand.tap('new_version_update');
}

/** Menus, dialogs and other states of a page, each with its own picture. */
export const states: Record<string, Record<string, State>> = {
  climate: {
    'AirGateWaySetting, new': { route: 'AirGateWaySetting', params: () => ({ systemType: 'air' }) },
    'AirGateWaySetting, delete': { route: 'AirGateWaySetting', touch: hand => hand.tap('delete') },
    'AirMoreSetting, lit as a switch': { route: 'AirMoreSetting', params: person => ({ item: { ...thermostat(person), pid: 156 }, data: [] }) },
    'AirMoreSetting, behind an air gateway': {
      route: 'AirMoreSetting', params: person => ({ item: { ...thermostat(person), id: 2, type: 'iracc', versionType: 'system1', name: 'Bedroom' }, data: [] }),
    },
    'AirMoreSetting, delete': { route: 'AirMoreSetting', touch: hand => hand.tap('delete') },
    'HvacSetting, temperature': { route: 'HvacSetting', params: person => ({ type: 'compTemp', btAddr: thermostat(person).id, pid: 122, cid: 32771 }) },
    'NewAirSetting, wind speed': { route: 'NewAirSetting', touch: hand => hand.person.page.getByRole('button', { name: hand.t('wind_speed') }).click() },
    'AirSchedule, adding': { route: 'AirSchedule', touch: hand => hand.tap('air_schedule_add_time') },
    'AirScheduleSetting, start': { route: 'AirScheduleSetting', touch: hand => hand.person.page.getByRole('button', { name: hand.t('start') }).click() },
    'Air, off': { route: 'AirSetting', params: () => ({ item: { ...airUnit, onOff: false, mode: 8 }, tag: 'AirSystem' }) },
    'Floor heating': { route: 'AirSetting', params: () => ({ item: { ...airUnit, airType: 2, mode: 1 }, tag: 'AirSystem' }) },
    'Fresh air': { route: 'AirSetting', params: () => ({ item: { ...airUnit, type: 'HVAC', airType: 3, mode: 0 }, tag: 'AirSystem' }) },
    'Air, in a scene': { route: 'AirSetting', params: () => ({ item: { ...airUnit, roomName: '' }, tag: 'SceneDetails' }) },
    'Heating to': { route: 'AirTemperature', params: () => ({ item: { ...airUnit, mode: 1 }, tag: 'AirSystem' }) },
    'HvacAssociate, one list unread': { route: 'HvacAssociate', params: person => {
      const { installation, lan } = person.running;
      const params = pages.climate.HvacAssociate!(person) as { btAddr: string };
      lan.gateways.get('lakeside')!.services.airSystems.bind2 = [{ mac: params.btAddr, iraccs: [{ name: 'Hall', id: [1, 2, 5] }] }];
      installation.faults.push({ route: 'GET /lan/lakeside/9090/3rd/airCondition/bind', kind: 'status', value: 500, times: 1 });
      return params;
    } },
    'OrvaneGateWaySetting, new': { route: 'OrvaneGateWaySetting', params: () => ({ systemType: 'orvane' }) },
  },
  projects: {
    'Project, code': { route: 'Project', touch: async hand => {
      await hand.tap('remote_management');
      await hand.tap('send_code');
      await hand.person.sees(/demo@lumeno/);
    } },
    'ProjectRoomDevices, question': { route: 'ProjectRoomDevices', params: lounge, touch: hand => copy(hand, 'Fireplace light', 'Bed light') },
    'ProjectRoomDevices, end': { route: 'ProjectRoomDevices', touch: hand => copy(hand, 'Lounge panel', 'Door panel'), isWithin: true },
  },
  appleHome: {
    'Light, homes': { route: 'Light', touch: hand => hand.person.tap('My home') },
    'Light, adding': { route: 'Light', touch: hand => hand.tap('room_details_txt1') },
    'Light, deleting': { route: 'Light', touch: hand => hand.person.find(/^Floor lamp,/).click({ delay: HOLD_MS }) },
  },
  settings: {
    'AppSetting, language': { route: 'AppSetting', touch: hand => hand.person.tap(new RegExp(`^${hand.t('language_select')}`)) },
    'AboutUs, update': { route: 'AboutUs', touch: offer },
  },
  firmware: {
    'FirmwareUpgrade, running': { route: 'FirmwareUpgrade', touch: hand => upgrade(hand, /^\d+%$/) },
    'FirmwareUpgrade, failed': { route: 'FirmwareUpgrade', params: person => ({ ...lampFirmware(person), uri: '' }), touch: hand => upgrade(hand, hand.t('update_firmware_tips2')) },
    'FirmwareUpgrade, completed': { route: 'FirmwareUpgrade', touch: hand => upgrade(hand, hand.t('update_firmware_tips3')) },
  },
  scenes: {
    'Scene, menu': { route: 'Scene', touch: hand => hand.hold('Evening') },
    'Scene, delete': { route: 'Scene', touch: hand => hand.choose('Evening', 'delete') },
    'Scene, sorting': { route: 'Scene', touch: hand => hand.choose('Evening', 'sort'), isWithin: true },
    'Scene, running': { route: 'Scene', params: run },
    'EditDynamicScene, new': { route: 'EditDynamicScene', params: () => ({}), touch: compose },
    'EditDynamicScene, sorting': { route: 'EditDynamicScene', touch: hand => hand.tap('sort'), isWithin: true },
    'EditDynamicScene, brightness': { route: 'EditDynamicScene', params: () => ({}), touch: hand => chooseModel(hand, 'level_marquee') },
    'EditDynamicScene, fusion': { route: 'EditDynamicScene', params: () => ({}), touch: hand => chooseModel(hand, 'scene') },
    'DynamicCycle, count': { route: 'DynamicCycle', touch: hand => hand.person.page.getByRole('radio').last().click() },
    'EditScene, stored': { route: 'EditScene', params: eveningOf },
    'DevicesSceneQuick, air': { route: 'DevicesSceneQuick', touch: hand => hand.tap('air', 'tab') },
    'DevicesSceneQuick, shortcuts': { route: 'DevicesSceneQuick', params: () => ({ type: 0 }) },
    'Room scenes': { route: 'Page2', touch: hand => hand.tap('sensor_scene', 'tab') },
    'Room scenes, add': {
      route: 'Page2',
      async touch(hand) {
        await hand.tap('sensor_scene', 'tab');
        await hand.person.page.getByRole('button', { name: hand.t('page1_txt4') }).first().click();
      },
    },
  },
  automations: {
    'AutoScene, timers': { route: 'AutoScene', params: keepTimers },
    'AddTimer, leaving': { route: 'AddTimer', touch: hand => hand.tap('back') },
    'TimerRepeat, presets': { route: 'TimerRepeat', params: () => ({ days: [0, 6] }) },
    'TimerRepeat, days': { route: 'TimerRepeat', touch: hand => hand.tap('add_home_txt1') },
  },
  music: {
    'MusicControllerMusicSetting, number': { route: 'MusicControllerMusicSetting', touch: hand => hand.person.tap(new RegExp(`^${hand.t('scene_number')}`)) },
    'MusicControllerSettingScene, open': { route: 'MusicControllerSettingScene', touch: hand => hand.person.tap(/^Reading/) },
    'MusicControllerSettingScene, sorting': { route: 'MusicControllerSettingScene', touch: hand => hand.tap('sort'), isWithin: true },
  },
  serial: {
    'Module485Events, learning': { route: 'Module485Events', touch: async hand => {
      await hand.tap('add_trigger_action');
      const module = hand.person.running.world.device((pages.serial.Module485Events!(hand.person) as { btAddr: string }).btAddr);
      await until(() => module.state.settings.isLearning === true, 'it learns');
      for (const heard of [[1, 3, 170], [1, 16, 0, 1, 0, 2, 4, 0, 10, 1, 2, 146, 48]]) hearLine(module, heard);
      await hand.person.tap('01 03 aa', 'radio');
    } },
    'Module485EventSetting, a scene': { route: 'Module485EventSetting', params: person => {
      const params = pages.serial.Module485EventSetting!(person) as { btAddr: string };
      person.running.world.device(params.btAddr).state.buttons[0] = sceneKey(0, 1);
      return { ...params, event: { button: 0, heard: [1, 16, 0, 1, 0, 2, 4, 0, 10, 1, 2, 146, 48], name: 'Start' } };
    }, touch: hand => hand.person.find(hand.t('auto_mode'), 'radio').waitFor() },
  },
  members: {
    'UserManagement, no members': { route: 'UserManagement', params: ({ running }) => {
      const home = running.cloud.home('hillcrest')!;
      home.members = home.members.slice(0, 1).map(member => ({ ...member, authorities: ['server'] }));
      return { homeUid: home.uid, name: home.name };
    } },
    'UserManagement, unread': { route: 'UserManagement', params: () => ({ homeUid: 'nowhere', name: '' }) },
    'HomeMember, role': { route: 'HomeMember', touch: hand => hand.person.tap(new RegExp(`^${hand.t('family_role')}`)) },
    'HomeMember, remove': { route: 'HomeMember', touch: hand => hand.tap('remove_member') },
    'HomeMember, an ordinary member looks': { route: 'HomeMember', params: () => ({ homeUid: 'lakeside', userUid: 'lakeside-user-1', name: 'Alex', phone: 'demo@lumeno.example', authority: 'owner', userAuthority: 'user' }) },
  },
  lights: {
    'Colour, for a timer': { route: 'ColorControl', params: person => ({ ...pages.lights.ColorControl!(person), router: 'TimerDetails', onOff: true, level: 80, hue: 49_152, temperature: -1 }) },
    'Colour, in a scene': { route: 'ColorControl', params: person => ({ ...pages.lights.MemberColorControl!(person), isGroup: false, router: 'SceneDetails', item: { index: 0, rhythmType: 'ctl' } }) },
    'Music lamp, light': { route: 'MusicaLightControl', touch: hand => hand.tap('color_adjust') },
    'Music lamp, own scenes': { route: 'MusicaLightControl', touch: hand => hand.tap('welmora_tips2', 'tab') },
  },
  devices: {
    'DeviceSetting, group': { route: 'DeviceSetting', params: () => ({ ...settings, updateControlId: 160, updateName: 'Ceiling', isUpdateGroup: true, updateMemberCount: 3 }) },
    'DeviceSetting, driver': { route: 'DeviceSetting', params: () => ({ ...settings, updateControlId: 'C8:2B:03:E9:00:05', updateName: 'Light strip', pid: 45 }) },
    'DeviceSetting, curtain': { route: 'DeviceSetting', params: () => ({ ...settings, updateControlId: 'C8:2B:03:E9:00:07', updateName: 'Curtain', updateApperanceType: 'curtain', pid: 118 }) },
    'DeleteDevices, one silent': { route: 'DeleteDevices', touch: async hand => {
      [...hand.person.running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === 'Desk lamp')!.deafTo = ['deleteDevice'];
      await hand.person.tap('Desk lamp', 'checkbox');
      await hand.tap('modal_txt2');
      await hand.tap('modal_txt2');
      await hand.person.sees(`${hand.t('toast7')} (1)`, 20_000);
    }, isWithin: true },
    'DeleteDevices, question': { route: 'DeleteDevices', touch: async hand => {
      await hand.person.tap('Desk lamp', 'checkbox');
      await hand.tap('modal_txt2');
    } },
    'ResetDevice, question': { route: 'ResetDevice', touch: hand => hand.tap('scan_it') },
    'Rhythm, night light': { route: 'RhythmNew', touch: hand => hand.person.tap(/22:02$/) },
    'Rhythm, test': { route: 'RhythmNew', async touch(hand) {
      const { context } = hand.person;
      await context.grantPermissions(['geolocation']);
      await context.setGeolocation({ longitude: 8, latitude: 50 });
      await hand.tap('rhythm_tips2');
      await hand.person.page.waitForTimeout(10 * HOLD_MS);
    } },
    'EditTime, own': { route: 'EditTime', touch: hand => hand.person.tap(new RegExp(`^${hand.t('customize')}`)) },
    'EditTime, for others': { route: 'EditTime', touch: hand => hand.tap('add_home_txt1') },
    'SyncDevices, area': { route: 'SyncDevices', params: () => ({ router: 'ChangeArea', controlId: '', index: 0, meshId: '1002', pwd: '2580' }) },
    'More, panel': { route: 'SwitchAndSensorMoreSetting', params: () => more('C8:2B:03:E9:00:09', 82, 'SwitchSetting', 'switch') },
    'More, shutter': { route: 'SwitchAndSensorMoreSetting', params: () => more('C8:2B:03:E9:00:1B', 192, 'DeviceSetting', 'curtain') },
    'More, delete': { route: 'SwitchAndSensorMoreSetting', touch: hand => hand.tap('delete') },
    'SocketTimer, timers': { route: 'SocketTimer', params: withTimers },
  },
  platforms: {
    'Voice, reset': { route: 'Voice', touch: hand => hand.tap('reset_device') },
    'Voice, speaker': { route: 'Voice', params: () => ({ voiceType: 0 }) },
    'Voice, HiLink': { route: 'Voice', params: () => ({ voiceType: 4, btAddr: '' }) },
    'SyncDevice, air': { route: 'SyncDevice', touch: hand => hand.tap('air', 'tab') },
    'SyncDevice, panels': { route: 'SyncDevice', touch: hand => hand.tap('button0_switch', 'tab') },
    'Gateway, delete': { route: 'GateWaySetting', touch: hand => hand.tap('delete') },
    'Gateway, Wi-Fi': { route: 'GateWayMethodSetting', touch: hand => hand.tap('wifi', 'radio') },
    'Gateway, for technicians': { route: 'GateWayMoreSetting', touch: async hand => {
      for (let tap = 0; tap < 3; tap++) await hand.tap('more_setting');
      await hand.person.sees('115200');
    } },
    'Gateway, hours of updates': { route: 'GateWayMoreSetting', touch: hand => hand.tap('auto_update', 'switch') },
    'Bridge, more': { route: 'GateWayMoreSetting', params: () => ({ btAddr: 'C8:2B:03:E9:00:01', gateWayType: 3, isLine: true, version: '61882 1.5', btVersion: '61882 2.4' }) },
  },
  areas: {
    'AreaDetails, rename': { route: 'AreaDetails', touch: hand => hand.person.tap(new RegExp(`^${hand.t('area_name')}`)) },
    'AreaDetails, bridges': {
      route: 'AreaDetails', params: () => ({ name: 'Garden', netId: '1005', homeUid: 'lakeside', meshUid: 'garden', password: '9753' }),
      touch: async hand => {
        await hand.person.tap(new RegExp(`^${hand.t('gate_way_bridge')}`));
        await hand.person.find(/^C8/, 'radio').waitFor();
      },
    },
  },
  curtains: {
    'Curtains, room': { route: 'Page3', touch: hand => hand.tap('room', 'tab') },
    'Curtains, all': { route: 'Page3', touch: hand => hand.tap('room0', 'tab') },
    'Curtains, rooms': { route: 'Page3', touch: async hand => {
      await hand.tap('room', 'tab');
      await hand.person.tap('Living room');
    } },
    'Curtains, menu': { route: 'Page3', touch: hand => hand.hold('Curtain') },
    'Curtains, delete': { route: 'Page3', touch: hand => hand.choose('Curtain', 'delete') },
    'Curtains, sorting': { route: 'Page3', touch: hand => hand.choose('Curtain', 'sort'), isWithin: true },
    'Curtains, add': { route: 'Page3', touch: hand => hand.tap('room_details_txt1') },
    'Curtains, found': { route: 'Page3', touch: hand => find(hand, 'add_curtain') },
    'Curtains, new': { route: 'Page3', touch: hand => add(hand, 'curtain', 'add_curtain') },
  },
  bus: {
    'SystemSetting, furnished': { route: 'BusSystem', touch: furnishBus, isWithin: true },
    'BusSystem, furnished': { route: 'BusSystem' },
    'BusSystem, add': { route: 'BusSystem', touch: hand => hand.tap('add_bus_system') },
    'SystemGateWaySetting, furnished': { route: 'SystemGateWaySetting' },
    'ModuleSetting, channels': { route: 'ModuleSetting', touch: hand => hand.person.page.getByRole('switch').last().click() },
    'AddRoom, new': { route: 'AddRoom', touch: async hand => {
      await hand.tap('add_room_txt1');
      await hand.person.page.getByRole('textbox').fill('Workshop');
      await hand.tap('modal_txt2');
      await hand.hold('Workshop');
    } },
    'Devices, relays': { route: 'Devices', touch: async hand => {
      await hand.tap('room0', 'tab');
      await hand.person.page.waitForTimeout(HOLD_MS);
      await hand.person.page.getByRole('switch').first().click();
    } },
    'Devices, edit': { route: 'Devices', touch: async hand => {
      await hand.person.page.getByRole('switch').first().click({ delay: HOLD_MS });
      await hand.tap('edit', 'menuitem');
    } },
    'Devices, dimmers': { route: 'Devices', touch: hand => hand.person.page.getByRole('slider').last().scrollIntoViewIfNeeded() },
    'Devices, sorting': { route: 'Devices', touch: async hand => {
      await hand.person.page.getByRole('switch').first().click({ delay: HOLD_MS });
      await hand.tap('sort', 'menuitem');
    }, isWithin: true },
  },
  sensors: {
    'Older sensor, lamp': { route: 'EditSensor', touch: async hand => {
      await hand.tap('add_trigger_action');
      await hand.person.tap('Desk lamp', 'checkbox');
      await hand.tap('modal_txt2');
      await hand.person.find('Desk lamp').waitFor();
    } },
    'Older sensor, remove a lamp': { route: 'EditSensor', touch: async hand => {
      await hand.tap('add_trigger_action');
      await hand.person.tap('Desk lamp', 'checkbox');
      await hand.tap('modal_txt2');
      await hand.hold('Desk lamp');
    } },
    'Sensors, room': { route: 'Page4', touch: hand => hand.tap('room', 'tab') },
    'Sensors, all': { route: 'Page4', touch: hand => hand.tap('room0', 'tab') },
    'Sensors, add': { route: 'Page4', touch: async hand => {
      await hand.tap('room', 'tab');
      await hand.tap('room_details_txt1');
    } },
    'Sensors, air panels found': { route: 'Page4', touch: async hand => {
      hand.person.running.world.unpack({ btAddr: boxOf(hand.phone), name: '', model: 'airPanel', room: 0, groups: [] });
      await find(hand, 'air_conditioning_panel');
    } },
    'Sensors, new': { route: 'Page4', touch: hand => add(hand, 'motionSensor', 'add_sensor') },
    'Sensor, own time': { route: 'EditSensorTime', touch: hand => hand.person.tap(new RegExp(`^${hand.t('customize')}`)) },
    'Sensor, own brightness': { route: 'EditSensorTime', params: () => ({ router: 4, time: 300, pid: 6, cid: 32771 }) },
    'Sensor, any brightness': { route: 'EditSensorTime', params: () => ({ router: 3, time: 0, pid: 6, cid: 32771 }) },
    'SeptumSensorSetting, opened': {
      route: 'EditSeptumSensor', touch: hand => hand.person.tap(new RegExp(`^${hand.t('departure_delay_setting')}, `)), isWithin: true,
    },
    'Sensor, asleep': { route: 'EditSensorNew', params: () => ({ btAddr: 'C8:2B:03:E9:00:1A', unitIndex: 0, name: 'Door sensor', isLine: 0, version: '' }) },
    'Sensor, dead': { route: 'EditSensorNew', params: () => ({ btAddr: 'C8:2B:03:E9:00:FF', unitIndex: 0, name: 'Old sensor', isLine: 0, version: '61903 2.4' }) },
  },
  nearby: {
    'ScanDeviceByQR, searching': { route: 'ScanDeviceByQR', touch: hand => hand.person.sees(hand.t('scan_device_by_qr_tips6')) },
    'ScanDeviceByQR, elsewhere': { route: 'ScanDeviceByQR', params: () => ({ tag: 'Page3' }), touch: hand => hand.person.sees(hand.t('scan_device_by_qr_tips1')) },
    'ResetDeviceByQR, asked': { route: 'ResetDeviceByQR', touch: hand => hand.person.sees(new RegExp(`^${hand.t('reset_device_tips')}`)) },
    'MeshScan, reset': { route: 'MeshScan', touch: hand => hand.hold('Floor lamp') },
  },
  finding: {
    'SearchLights, found': { route: 'SearchLights', touch: hand => hand.person.find(hand.t('next_step')).waitFor() },
    'SearchLightsSetting, some for a room': { route: 'SearchLightsSetting', touch: async hand => {
      await hand.tap('batch_edit');
      await hand.person.tap(/^Floor lamp/, 'checkbox');
    } },
    'SearchLightsSetting, leaving': { route: 'SearchLightsSetting', touch: hand => hand.tap('back') },
    'SearchLightRoom, new room': { route: 'SearchLightRoom', touch: hand => hand.tap('add_room_txt1') },
  },
  diagnostics: {
    'LightingProductInfo, deleting a scene': { route: 'LightingProductInfo', touch: hand => hand.person.tap(/\(7\), local/) },
  },
};
