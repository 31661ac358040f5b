import type { RouteName } from '../app/core/routes';
import { airUnit } from '../app/home/climate/airUnit.fixture';
import { models } from '../sim/data/models';
import { comeHome, type Person } from './app';

const cid = 32771;

/** Returns the address of the device with this name. */
const at = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!.btAddr;

const lamp = (person: Person, name: string) => ({ controlId: at(person, name), index: 0, cid });

const target = (person: Person, name: string) => ({
  ...lamp(person, name), name, apperanceType: 'light', isGroup: false, isLevel: true, isCtl: false, isHsl: false, isOnOff: true, onOff: true, level: 60, pid: 69, isLine: 1,
});

/** Moves a device of another home into this one, where it answers. */
function bring(person: Person, name: string) {
  const { world } = person.running;
  const device = world.device(at(person, name));
  world.meshes.get('1001')!.admit(device);
  return device;
}

const musicLamp = (person: Person) => ({ controlId: bring(person, 'Music lamp').btAddr, name: 'Music lamp' });

const referred = (person: Person) => ({ isGroup: false, controlId: at(person, 'Ceiling lamp'), unitIndex: 0 });

const evening = ({ running }: Person) => {
  const { sceneId, name, items } = running.cloud.home('lakeside')!.scenes.find(scene => scene.name === 'Evening')!;
  return { sceneId, name, items, roomId: 0 };
};

const homeGateway = (person: Person) => ({ btAddr: at(person, 'Gateway'), gateWayType: 1, isLine: true, version: '61753 2.4' });

const shutter = (person: Person) => ({ btAddr: at(person, 'Terrace shutter'), name: 'Terrace shutter', pid: 192, cid });

/** A record player that starts two scenes during its first track. */
function player(person: Person) {
  const { btAddr, state } = bring(person, 'Record player');
  const scenes = [{ sceneId: -1, delayTime: 65535 }, { sceneId: 1, delayTime: 2000 }, { sceneId: 2, delayTime: 61_500 }];
  Object.assign(state.settings, { tracks: 3, music: [{ count: scenes.length, cycleCount: 0, scenes }] });
  return { btAddr, pid: 212, cid };
}

/** A new serial module with two events. */
function serialModule(person: Person) {
  const { running: { world, cloud } } = person;
  const { pid } = models.serialModule;
  const device = [...world.nearby.values()].find(({ state }) => state.pid === pid) ?? world.device(at(person, 'Pump'));
  const btAddr = device.btAddr;
  if (!device.mesh) {
    device.state.name = 'Pump';
    device.state.settings.events = [{ button: 0, heard: [1, 3, 170] }, { button: 2, heard: [1, 6, 0, 1] }];
    world.meshes.get('1001')!.admit(device);
    cloud.home('lakeside')!.buttons.push(...['Start', '2', 'Stop', '4'].map((name, index) => ({ bdAddr: btAddr, index, name, action: 'normal', cmds: [] })));
  }
  return { btAddr, name: 'Pump', appId: 61908, version: '61908 2.4', pid, cid };
}

export const thermostat = (person: Person) => ({
  id: at(person, 'Thermostat'), name: 'Thermostat', type: 'HVAC', systemType: 'HVAC', versionType: 'HVAC', airSystemName: '', airIndex: 0, airType: 1, airTypeData: [1, 2, 3],
  pid: 122, cid, roomId: 3, roomName: 'Bedroom', isLine: true, bind: false, visible: true, onOff: false, mode: 8, windSpeed: 2, settingTemperature: 24, environmentTemperature: 22.5,
});

/** Lamps that a search from the living room has found. */
const found = (person: Person) => ['Light strip', 'Floor lamp', 'Extractor light'].map((name, place) => ({
  ...target(person, name), uid: name, group: [0, 1], groupName: 'Living room', isHsl: !place, isCtl: !place, isLevel: place < 2, pid: [45, 8, 7][place],
}));

const points = Array.from({ length: 6 }, (_, key) => ({ key, level: 50, temp: 20, time: `0${key}:30`, flag: key === 0 }));
const sun = { sunRiseTime1: 480, sunSetTime1: 960, sunRiseTime2: 240, sunSetTime2: 1260, sunRiseTime3: 480, sunSetTime3: 960 };

const sensorMode = (person: Person) => ({
  btAddr: at(person, 'Hallway sensor'), unitIndex: 0, pid: 6, cid, roomId: 69, version: '61730 2.4', constantIllumination: [1], isNormalMode: true,
  data: [{ ...target(person, 'Hallway lamp'), step1Time: 60 }],
});

/** The firmware that the catalogue offers for lamps. */
export const lampFirmware = ({ running: { installation } }: Person) => ({
  appId: 61901, currentVersion: '61901 2.4', newVersion: '61901 2.6', versionMajor: 2, versionMinor: 6, descriptions: ['Smoother dimming'],
  uri: `${installation.url}/catalogue/images/61901_2_6.bin`, uris: [], btAddr: '', pid: 0, cid: 0, isMcu: false,
});

/** A scene of the home gateway, with three lamps. */
function race(person: Person) {
  const { scenes } = person.running.lan.gateways.get('lakeside')!.services;
  const id = 10200;
  const actions = ['Ceiling lamp', 'Light strip', 'Floor lamp'].flatMap((name, place) => [0, 2000].map(later => (
    { time: 500 * place + later, type: 'single', target: `${at(person, name).replaceAll(':', '')}0001`, action: 'onoff', parameter: [Number(!later)], transitionTime: 1000 }
  )));
  const entry = { id, name: 'Race', icon: 3, actionLoopCounter: 3, actionRoundEndTime: 5000, actions, appMode: 0, appTime: 500 };
  if (!scenes.document.advancedScene.some(known => known.id === id)) scenes.document.advancedScene.push(entry);
  return { sceneId: id };
}

/** Two lamps and a scene in HomeKit. */
function shown(person: Person): string[] {
  const [floor, strip] = ['Floor lamp', 'Light strip'].map(name => `${at(person, name).replaceAll(':', '')}00`);
  return (person.running.lan.gateways.get('lakeside')!.services.scenes.homekit = [floor, strip, 'scene_1']);
}
const area = { name: 'Default region', netId: '1001', homeUid: 'lakeside', meshUid: 'lakeside-1', password: '4711' };
const areas = [['lakeside-1', 'Default region', '1001', '4711'], ['garden', 'Garden', '1002', '2580']].map(([uid, name, meshId, pwd]) => ({ uid, name, meshId, pwd }));

const hall = { uid: 'hall', index: -1, type: 'system2', systemType: 'air', name: 'Hall', ip: '192.168.1.31', port: '502' };
const freshAir = { id: 1, mode: 3, windSpeed: 3, environmentTemperature: 26 };

type Params = (person: Person) => object;

/** Every page by area, with the parameters that its opener passes. Callbacks are added when the page opens. */
export const pages: Record<string, { [Route in RouteName]?: Params }> = {
  start: {
    Loop: () => ({ data: [{ key: 0, name: 'Once', isChecked: true }, { key: 1, name: 'Every day', isChecked: false }] }),
  },
  account: {
    Login: () => ({}),
    Register: () => ({}),
    ReLogin: () => ({}),
    ForgetPassword: () => ({}),
    LoginNoHome: () => ({}),
    Account: () => ({}),
    LogoutAccount: () => ({}),
    FindPwdPhone: () => ({}),
    FindPwdCode: () => ({ phone: '13800000000' }),
    FindPwd: () => ({ phone: '13800000000', code: '123456' }),
  },
  home: {
    Page1: () => ({}),
    Page2: () => ({}),
    Page3: () => ({}),
    Page4: () => ({}),
    Page5: () => ({}),
    DevicesSceneQuick: () => ({ type: 0 }),
  },
  homes: {
    HomeManagement: () => ({ tag: 'Page5' }),
    HomeDetails: () => ({ uuid: 'lakeside', name: 'Lakeside', meshs: [] }),
    NetDetails: () => ({ homeUid: 'lakeside', netId: '1001', name: 'Ground floor', password: '4711' }),
    CreateHome: () => ({ tag: 'HomeManagement' }),
    NetManagement: () => ({ tag: 'Page5' }),
    ScanQR: () => ({ tag: 'Page5' }),
    AddHome: () => ({}),
  },
  members: {
    UserManagement: () => ({ homeUid: 'lakeside', name: 'Lakeside' }),
    HomeMember: () => ({
      homeUid: 'lakeside', userUid: 'lakeside-user-2', name: 'Robin', phone: 'member@lumeno.example', authority: 'user', userAuthority: 'owner',
    }),
    AddMember: () => ({ homeUid: 'lakeside' }),
    ServiceInfo: () => ({ homeUid: 'lakeside' }),
  },
  lights: {
    RoomDevice: () => ({ roomId: 1, name: 'Living room', meshUid: 0, apperanceType: 'light' }),
    CurrentSelect: person => ({ ...lamp(person, 'Floor lamp'), pid: 69, minBrightness: 0, maxBrightness: 100 }),
    FrequencySelect: person => ({ btAddr: at(person, 'Floor lamp'), pid: 47, cid }),
    ColorControl: person => ({ ...lamp(person, 'Light strip'), isGroup: false, name: 'Light strip', router: 'Page2', item: { index: 0 } }),
    MemberColorControl: person => ({ ...lamp(person, 'Ceiling lamp'), name: 'Ceiling lamp', isHsl: false, isCtl: true, item: { index: 0 } }),
    MusicaLightControl: musicLamp,
    EditIngScene: person => ({ ...musicLamp(person), router: 0, deviceName: 'Music lamp' }),
    EditIngTimer: person => ({ ...musicLamp(person), router: 1, timerId: 0, schedule: { taken: [0] }, hour: 7, minute: 5, sceneId: 302, data: [{ sceneId: 302, name: 'Bonfire' }, { sceneId: 3, name: 'Party' }] }),
    PowerAction: person => ({ ...lamp(person, 'Floor lamp'), type: 'powerAction', pid: 69, name: 'Floor lamp', powerActionType: 1 }),
    TesmireMode: person => ({ ...lamp(person, 'Ceiling lamp'), mode: 2, isGroup: false, pid: 151 }),
    SelectSceneMode: () => ({ title: 'Mode', mode: 3, type: 'korrantSceneMode' }),
  },
  lamps: {
    RuverizColorControl: person => ({ ...lamp(person, 'Light strip'), name: 'Desk', router: 'Page2', item: { index: 0, pid: 159, cid } }),
    RuverizSensor: person => ({ btAddr: at(person, 'Worktop'), name: 'Desk' }),
    RuverizSelectLevel: () => ({ level: 5 }),
    EditRuverizSensorTime: () => ({ time: 45, name: 'Unmanned time' }),
  },
  groups: {
    ChooseDevice: person => ({ name: 'Living room', roomId: 1, apperanceType: 'light', btAddr: at(person, 'Floor lamp'), unitIndex: 0 }),
    EditGroup: () => ({ name: 'Ceiling', roomId: 1, apperanceType: 'light', groupId: 160, tag: 'DeviceSetting' }),
  },
  devices: {
    DeviceSetting: person => ({
      updateControlId: at(person, 'Floor lamp'), updateIndex: 0, updateName: 'Floor lamp', isUpdateGroup: false, tag: 'Page2', updateMemberCount: 0,
      version: '61901 2.4', updateApperanceType: 'light', roomId: 1, pid: 8, cid,
    }),
    EditTime: person => ({ ...lamp(person, 'Bed light'), title: 'Fade duration', transitionTime: 1500, tag: 'DeviceSetting', isGroup: false }),
    ModelSelect: person => ({ ...lamp(person, 'Light strip'), model: 45, tag: 'DeviceSetting' }),
    PinSetting: person => ({ ...lamp(person, 'Light strip'), pid: 65, wire: 'only' }),
    DeleteDevices: () => ({ type: 'light' }),
    LightLoadSetting: person => ({ btAddr: at(person, 'Worktop'), pid: 62, cid, appId: 61901, roomId: 2, tag: 'DeviceSetting' }),
    ResetDevice: () => ({}),
    STNFCSetting: () => ({}),
    DeviceConfigure: referred,
    DeviceConfigureScene: referred,
    DeviceConfigurePanel: referred,
    DeviceConfigureSensor: referred,
    SwitchAndSensorMoreSetting: person => ({ btAddr: at(person, 'Kitchen sensor'), pid: 6, cid, appId: 61903, version: '61903 2.4', isLine: 1, isOta: true, tag: 'EditSensorNew', apperanceType: 'sensor' }),
    DeviceOperationalStatus: person => ({
      btAddr: at(person, 'Bedside panel'), pid: 11, cid, wakeDuration: 30, totalWorkingHours: 86_400,
      operationalStatusData: [1, 2, 3, 4].map(key => ({ name: `Switch${key} key presses`, number: 12 })),
    }),
    SyncDevices: person => ({ ...lamp(person, 'Bed light'), router: 'EditTime', transitionTime: 1000 }),
    SyncLightSetting: person => ({ ...lamp(person, 'Floor lamp'), router: 'CurrentSelect', pid: 37, settingPara: 150 }),
    RhythmNew: person => ({ controlId: at(person, 'Ceiling lamp'), unitIndex: 0, isGroup: false }),
    SocketTimer: person => ({ controlId: at(person, 'Bookcase'), unitIndex: 0, isGroup: false }),
    EditSocketTimer: person => ({ btAddr: at(person, 'Bookcase'), unitIndex: 0, timerId: 0, days: [1, 2, 3, 4, 5], hour: 22, minute: 0, isOn: false }),
    RhythmSyncDevices: () => ({ isCircle: true, data: points, astroList: [], ...sun }),
    SyncCurtainSetting: person => ({ btAddr: at(person, 'Terrace shutter'), settingPara: 120 }),
  },
  nearby: {
    ScanDeviceByQR: () => ({ tag: 'Page2' }),
    ResetDeviceByQR: () => ({ isExitNet: false }),
    MeshScan: () => ({}),
  },
  curtains: {
    CurtainControl: person => ({ item: { ...shutter(person), controlId: at(person, 'Terrace shutter'), index: 0, isGroup: false, level: 40, angle: 50 }, tag: 'SceneDetails' }),
    AngleSetting: person => ({ ...shutter(person), angle: 45 }),
    StrokeSetting: shutter,
    RollerShutterWithAngleAngleSetting: shutter,
  },
  rooms: {
    RoomManagement: () => ({ type: 0, router: 0 }),
    RoomSetting: () => ({ roomId: 2, roomName: 'Kitchen', groupType: 'lightGroupType' }),
    RoomSelect: () => ({ roomId: 34, apperanceType: 'curtain' }),
  },
  finding: {
    SearchLightInfo: () => ({}),
    SearchLights: () => ({}),
    SearchLightsSetting: person => ({ data: found(person) }),
    SearchLightRoom: person => ({ devices: found(person) }),
  },
  panels: {
    SwitchSetting: person => ({ btAddr: at(person, 'Kitchen switch'), name: 'Kitchen switch', appId: 61905, isLine: 1, version: '61905 2.4', pid: 27, cid }),
    LockSetting: person => ({ btAddr: at(person, 'Door panel') }),
    SwitchBgColor: person => ({ btAddr: at(person, 'Door panel') }),
    DazzlingLight: person => ({ btAddr: at(person, 'Door panel') }),
    VQSwitchColor: person => ({ btAddr: at(person, 'Door panel') }),
    QVRScreenSync: person => ({ btAddr: at(person, 'Hallway screen'), roomId: 5 }),
    QVRHomePageSettings: person => ({ btAddr: at(person, 'Hallway screen') }),
    QVRHomeSceneSetting: () => ({ sceneData: [{ sceneId: 1, icon: 1 }], themeId: 2 }),
    QVRHomeStylingSetting: () => ({ themeId: 2 }),
  },
  buttons: {
    SwitchButtonSetting: person => ({ btAddr: at(person, 'Door panel'), buttonChoose: 5, pid: 82, cid, roomId: 1 }),
    SwitchBtnFunction: () => ({ btnFunc: 3, tag: 'SwitchButtonSetting' }),
    SwitchBtnType: () => ({ btnType: 1 }),
    SwitchPercent: () => ({ buttonFun: 11, percent: 30 }),
    SwitchChooseDevice: person => ({ apperanceType: 'light', chooseData: [target(person, 'Floor lamp')], buttonFun: 1, isNew: true, roomId: 2 }),
    SwitchChooseDetails: person => ({ devices: [target(person, 'Floor lamp'), target(person, 'Desk lamp')], apperanceType: 'light' }),
    SwitchChooseScene: () => ({ buttonFun: 6, sceneId: 1 }),
    SwitchChooseSceneDetails: () => ({
      chooseData: [{ name: 'Evening', sceneId: 1, sort: 0, delayTime: 0 }, { name: 'Morning', sceneId: 2, sort: 1, delayTime: 90_500 }],
    }),
    SwitchChooseMusicDevice: () => ({ musicDeviceId: 'b', musicDevices: [{ uuid: 'a', name: 'Kitchen radio' }, { uuid: 'b', name: 'Living room' }] }),
    SwitchChooseMusicAction: () => ({ musicAction: 5, musicActionName: '' }),
    SwitchChooseMusicCotrollerScene: person => ({ item: { controlId: player(person).btAddr }, musicIndex: -1, musicSceneName: '' }),
  },
  sensors: {
    EditSensor: person => ({ btAddr: at(person, 'Study sensor'), unitIndex: 0, name: 'Study sensor', isLine: 1, version: '61907 2.4', roomId: 68 }),
    EditSensorNew: person => ({ btAddr: at(person, 'Kitchen sensor'), unitIndex: 0, name: 'Kitchen sensor', isLine: 1, version: '61903 2.4', roomId: 66, tag: 'Page4' }),
    EditSeptumSensor: () => ({ btAddr: 'C8:2B:03:E9:00:0E', pid: 163, cid }),
    SeptumSensorSetting: () => ({ title: 'Detection range', value: 2, pid: 163, cid }),
    EditSensorMode: person => ({ ...sensorMode(person), mode: 1 }),
    EditSensorExist: sensorMode,
    EditSensorNone: sensorMode,
    SensorChangeDevice: () => ({ chooseData: [], mode: 1, isNew: true, roomId: 68 }),
    EditSensorConstantIlluminance: sensorMode,
    SensorConstantIlluminanceParameter: () => ({ type: 'Fast high', lux: 390, level: 2, dimmingTime: 1000, dimmingInterval: 61_500, enterSlowModeTimes: 10 }),
    EditSensorNormal: person => ({ ...sensorMode(person), isNewMode: true }),
    EditSensorTime: () => ({ router: 2, time: 3605, pid: 6, cid }),
    SensorDetails: person => ({ devices: [target(person, 'Floor lamp'), target(person, 'Desk lamp')], tag: 'EditSensorExist' }),
  },
  scenes: {
    Scene: () => ({}),
    EditScene: () => ({ router: 0, roomId: 0 }),
    EditDynamicScene: race,
    SceneIcon: () => ({ icon: 3 }),
    DynamicCycle: () => ({ cycleCount: 5, isMerge: false }),
    DynamicSceneModel: () => ({ model: 0 }),
    DynamicChangeDevice: () => ({ modeType: 0 }),
    SelectScene: person => ({ sceneId: -1, type: 'stop', stopSceneData: [race(person)] }),
    SelectPresetScene: () => ({ roomId: 1 }),
    ChangeRoomScene: () => ({ roomId: 1, type: 'scene' }),
    SceneDetails: person => ({ ...evening(person), router: 0 }),
    DeviceConfigureSceneDetails: person => ({ ...evening(person), tag: 'RoomScene' }),
    SwitchLoadDelayTime: person => ({
      ...lamp(person, 'Floor lamp'), name: 'Floor lamp', isGroup: false, unitIndex: 0, isLevel: true, apperanceType: 'light', time: 1500, delayTime: 0, rhythmValue: 17, chooseData: [],
    }),
    SceneRhythm: () => ({ title: 'Rhythm', rhythmValue: 17, tag: 'ColorControl', chooseData: [] }),
    SyncSceneTime: person => ({ chooseData: [target(person, 'Floor lamp'), target(person, 'Desk lamp')], type: 'delayTime', time: 2000 }),
    DevicesSceneQuick: person => ({ type: 1, sceneId: 1, name: 'Evening', router: 0, roomId: 4, data: [target(person, 'Floor lamp')] }),
  },
  areas: {
    AreaManagement: () => ({}),
    AreaDetails: () => area,
    DeviceList: () => ({ meshUid: area.meshUid }),
    ChangeArea: person => ({ btAddr: at(person, 'Floor lamp'), areaData: areas, currentAreaItem: areas[0] }),
  },
  platforms: {
    OtherPlatform: () => ({ tag: 'Page5' }),
    Voice: person => ({ voiceType: 1, btAddr: at(person, 'Gateway') }),
    SyncDeviceAndScene: person => shown(person) && {},
    SyncDevice: person => ({ data: shown(person) }),
    SyncScene: () => ({ data: ['scene_1'] }),
    GateWaySetting: homeGateway,
    GateWayIPSetting: person => ({ ...homeGateway(person), ipType: 1, methodType: 0 }),
    GateWayMethodSetting: person => ({ ...homeGateway(person), methodType: 1, ipType: 0, appId: 61753 }),
    GateWayMoreSetting: person => ({ ...homeGateway(person), version: '3.9', btVersion: '61753 2.4', isOta: true }),
    GateWayTypeSetting: person => ({ btAddr: at(person, 'Gateway'), type: 'baudRate', value: 115_200 }),
    GateWayUploadLog: () => ({}),
    PaldrixSystemDetails: () => ({}),
  },
  projects: {
    ProjectManagement: () => ({ type: 'remote', tag: 'LoginNoHome' }),
    Project: () => ({ name: 'Lakeside', homeUid: 'lakeside', type: 'remote', tag: 'LoginNoHome' }),
    HomeMeshs: () => ({ homeUid: 'hillcrest', name: 'Hillcrest' }),
    ProjectRooms: () => ({ homeUid: 'hillcrest', name: 'Hillcrest', tag: 'ProjectManagement' }),
    ProjectRoomDevices: () => ({ homeUid: 'hillcrest', roomId: 1, roomName: 'Lounge' }),
    ProjectCloneChooseDevices: () => ({
      homeUid: 'hillcrest', roomId: 1,
      item: { controlId: 'C8:2B:03:EA:00:0A', unitIndex: 0, name: 'Side lamp', apperanceType: 'light', pid: 8, cid, isHsl: false, isCtl: false, isLevel: true },
    }),
  },
  music: {
    MusicControllerSetting: person => ({ controlId: player(person).btAddr, item: { index: 0, name: 'Record player', pid: 212, cid } }),
    MusicControllerMusicSetting: player,
    MusicControllerSettingScene: person => ({ ...player(person), name: 'Jazz', musicIndex: 0 }),
    MusicControllerSelectScene: () => ({ sceneType: 'on', sceneId: -1 }),
    MusicSystem: () => ({ systemType: 'brisell' }),
    MusicSystemSetting: () => ({ item: { uuid: 'music-1', name: 'Lounge', ip: '192.168.1.20:21501', conn: false } }),
  },
  serial: {
    Module485Setting: serialModule,
    Module485Parameter: serialModule,
    Module485ParameterSetting: () => ({ parameterType: 'baudRate', parameter: 4800 }),
    Module485Events: serialModule,
    Module485EventSetting: person => {
      const events = [{ button: 0, heard: [1, 3, 170], name: 'Start' }, { button: 2, heard: [1, 6, 0, 1], name: 'Stop' }];
      return { ...serialModule(person), event: events[0], events };
    },
    Modules485: person => serialModule(person) && {},
  },
  climate: {
    AirMoreSetting: person => ({ item: thermostat(person) }),
    HvacSetting: person => ({ type: 'airType', btAddr: at(person, 'Thermostat'), pid: 122, cid }),
    AllSystem: () => ({}),
    AirSwitchChoose: () => ({ systemType: 'air' }),
    AirSystemSetting: ({ running }) => {
      running.cloud.home('lakeside')!.airSystem2s = [hall];
      return { systemType: 'air' };
    },
    AirGateWaySetting: () => ({ item: hall, systemType: 'air' }),
    NewAirSetting: () => ({ item: { ...freshAir, name: 'Fresh air' }, systemType: 'newAir' }),
    AirSchedule: () => ({ name: 'Bedroom' }),
    AirScheduleTime: () => ({}),
    AirScheduleSetting: () => ({}),
    AirSetting: () => ({ item: airUnit, tag: 'AirSystem' }),
    AirTemperature: () => ({ item: airUnit, tag: 'AirSystem' }),
    OrvaneGateWaySetting: () => ({ item: { ...hall, type: 'system1', systemType: 'orvane', name: 'Orvane', gatewayIp: '192.168.1.40' }, systemType: 'orvane' }),
    OrvaneIpSetting: () => ({ ip: '192.168.1.40', port: '502', isAdd: false }),
    OrvaneSetting: ({ running }) => {
      running.lan.gateways.get('lakeside')!.services.airSystems.bind = [{ type: 'ovd8', index: 1, iraccIndex: [1, 2] }];
      return { item: { id: 1, name: 'Panel 1', roomId: 1 }, taken: [] };
    },
    OrvaneChooseAir: () => ({ data: [{ id: 2, name: 'Bedroom' }] }),
    HvacAssociate: person => ({ btAddr: at(person, 'Thermostat') }),
    AirSystem: () => ({ systemType: 'air', airType: 1, tag: 'AllSystem' }),
  },
  bus: {
    BusSystem: () => ({}),
    SystemSetting: () => ({ name: 'Garage' }),
    SystemGateWaySetting: () => ({ name: 'Garage' }),
    ModuleSetting: () => ({ name: 'Garage', moduleType: 1, moduleName: 'Dimming module', moduleId: -1, gatewayId: '1' }),
    Devices: () => ({}),
    AddRoom: () => ({}),
  },
  automations: {
    TimerChangeDevice: () => ({ data: [], tag: 'EditTimer' }),
    TimerDetails: person => ({ devices: [target(person, 'Floor lamp'), target(person, 'Desk lamp')], tag: 'EditTimer' }),
    AutoScene: () => ({}),
    AddTimer: () => ({ days: [1, 2, 3, 4, 5], hour: 7, minute: 5 }),
    EditTimer: person => ({ timerId: 0, name: 'Good morning', days: [2, 4], hour: 7, minute: 5, targets: [target(person, 'Floor lamp'), target(person, 'Desk lamp')] }),
    TimerChangeScene: () => ({ sceneId: 1 }),
    TimerRepeat: () => ({ days: [2, 4] }),
    AddAutoScene: () => ({}),
  },
  settings: {
    AppSetting: () => ({}),
    WirelessSetting: () => ({}),
    AboutUs: () => ({}),
    Help: () => ({}),
    WebHelp: ({ running }) => ({ url: `${running.settings.helpUrl}skyfernhelp/user.html`, title: 'User Agreement' }),
  },
  diagnostics: {
    AuxiliaryFunctions: () => ({}),
    FaultDetection: person => {
      person.running.world.device(at(person, 'Hallway lamp')).rebootFlag = 1;
      return {};
    },
    DiagnosticsCenter: () => ({}),
    LightingProducts: () => ({}),
    LightingProductInfo: person => {
      const btAddr = at(person, 'Floor lamp');
      const { units: [unit] } = person.running.world.device(btAddr);
      unit.state.scenes[7] = unit.state.scenes[2];
      return { name: 'Floor lamp', btAddr, version: '61901 2.4', unitIndex: 0 };
    },
    LightChangeHistoryData: () => ({ name: 'Hallway lamp', data: [
      { info: 'C8:2B:03:E9:00:0A-Level(60%)', timeInfo: '2026-12-24   07:05:12' }, { info: 'Hallway screen(switch)-On(Auto)', timeInfo: '2026-12-24   18:40:03' },
    ] }),
  },
  firmware: {
    Firmware: () => ({ version: 'all' }),
    FirmwareUpgrade: lampFirmware,
  },
  // Last, as this page leaves the account's home.
  appleHome: {
    Light: () => ({}),
  },
};

/** Routes that are tabs instead of pages, with their index. */
const tabs: { [Route in RouteName]?: number } = { Page1: 0, Page2: 1, Page3: 2, Page4: 3, Page5: -1 };
/** Pages on which the user has no home, and therefore no way back. */
const withoutWayBack: readonly RouteName[] = ['LoginNoHome'];

const SLIDE_MS = 400;

/** Opens the page, calls `look` once it is shown, and goes back. Throws if the page doesn't stay open, or doesn't close. */
export async function visit(person: Person, route: RouteName, params: Params, look?: () => Promise<unknown>): Promise<void> {
  const { page } = person;
  const isOpen = async () => (await person.frontRoute()) === route;
  const tab = tabs[route];
  if (tab !== undefined) {
    await mainTabs(person).nth(tab).click();
    await page.waitForTimeout(SLIDE_MS);
    return void (await look?.());
  }
  await person.openRoute(route, params(person));
  await page.waitForTimeout(SLIDE_MS);
  // A page that can't be rendered has closed by now.
  if (!(await isOpen())) throw new Error('does not stay open');
  await look?.();
  if (withoutWayBack.includes(route)) {
    await person.open();
    return closeDialog(person);
  }
  const isCovered = await page.getByRole('dialog').count() > 0;
  await page.keyboard.press('Escape');
  await page.waitForTimeout(SLIDE_MS);
  // A message of the home that was opened just before the page lies above it, and has taken the key.
  if (isCovered && await isOpen()) await page.keyboard.press('Escape');
  // A busy machine needs longer.
  const leave = page.getByRole('dialog').getByRole('button').last();
  for (const latest = Date.now() + 20_000; await isOpen() || await leave.count();) {
    if (Date.now() > latest) throw new Error('does not go back');
    if (await leave.count()) await leave.click();
    await page.waitForTimeout(SLIDE_MS);
  }
}

const mainTabs = ({ page }: Person) => page.getByRole('tablist').last().getByRole('tab');

/** Closes the progress dialog of a home's first ping. */
export async function closeDialog(person: Person): Promise<void> {
  const { page } = person;
  await mainTabs(person).first().waitFor();
  await page.waitForTimeout(2 * SLIDE_MS);
  await leaveDialogs(person);
}

export async function leaveDialogs({ page }: Person): Promise<void> {
  while (await page.getByRole('dialog').count()) {
    await page.keyboard.press('Escape');
    await page.waitForTimeout(SLIDE_MS);
  }
}

/** Each part has its own user and its own test file, so that all parts run in parallel. */
export const parts = {
  account: ['start', 'account', 'home', 'homes', 'members', 'settings', 'appleHome'],
  lamps: ['lights', 'lamps', 'groups', 'curtains', 'rooms', 'music'],
  devices: ['devices', 'nearby', 'finding', 'diagnostics', 'firmware'],
  panels: ['panels', 'buttons', 'sensors', 'serial'],
  scenes: ['scenes', 'automations', 'projects'],
  systems: ['areas', 'platforms', 'climate', 'bus'],
};

/** Opens every page of the part and goes back. Returns all errors. */
export async function errorsOnPages(part: keyof typeof parts): Promise<string[]> {
  const complaints: string[] = [];
  const person = await comeHome();
  await closeDialog(person);
  let open = '';
  const complain = (what: string) => void complaints.push(`${open}: ${what}`);
  person.page.on('console', message => {
    // If a gateway isn't on the LAN, the browser itself logs an error for each attempt to reach it.
    if (message.type() === 'error' && !message.text().includes('ERR_CONNECTION_REFUSED')) complain(`${message.text()} ${message.location().url}`);
  });
  person.page.on('pageerror', ({ message }) => complain(message));
  for (const [route, params] of parts[part].flatMap(area => Object.entries(pages[area]))) {
    open = route;
    await visit(person, route as RouteName, params).catch(({ message }: Error) => complain(message));
  }
  return complaints;
}
