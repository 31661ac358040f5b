import type { ComponentType } from 'react';

/** What a screen is opened with. One that is not listed here takes nothing. */
export interface RouteParams {
  /** `tag` names the screen that opened it. */
  Main: { tag?: string } | undefined;
}

export type ParamsOf<Name extends RouteName> = Name extends keyof RouteParams ? RouteParams[Name] : undefined;

export interface ScreenModule {
  default: ComponentType;
}

type LoadScreen = () => ScreenModule | Promise<ScreenModule>;

/** Filled by `app/screens/routes.ts`, so that the core names no screen. */
export const routes = {} as Record<RouteName, LoadScreen>;

export type RouteName =
  // App core and start-up
  | 'Welcome' | 'Main' | 'Loop'
  // Cloud account and data sync
  | 'Account' | 'LoginNoHome' | 'FindPwdPhone' | 'FindPwdCode' | 'FindPwd' | 'Login' | 'ForgetPassword' | 'Register'
  | 'LogoutAccount' | 'ReLogin'
  // Home tab
  | 'Page1' | 'Page5' | 'Light'
  // Lights tab
  | 'Page2' | 'RoomDevice'
  // Light colour control
  | 'ColorControl' | 'MemberColorControl'
  // Homes, rooms and groups
  | 'NetManagement' | 'AddHome' | 'NetDetails' | 'RoomSetting' | 'RoomManagement' | 'ChooseDevice' | 'EditGroup'
  | 'ScanQR' | 'CreateHome' | 'HomeManagement' | 'HomeDetails' | 'RoomSelect'
  // Scenes
  | 'Scene' | 'DevicesSceneQuick' | 'SceneDetails' | 'EditScene' | 'SwitchLoadDelayTime' | 'SyncSceneTime'
  | 'ChangeRoomScene' | 'DeviceConfigureSceneDetails' | 'SelectPresetScene' | 'SceneRhythm'
  // Curtains and sensors tabs
  | 'Page3' | 'Page4' | 'CurtainControl' | 'AngleSetting' | 'StrokeSetting' | 'RollerShutterWithAngleAngleSetting'
  | 'SyncCurtainSetting'
  // Wall switches and panels
  | 'SwitchSetting' | 'SwitchBgColor' | 'DazzlingLight' | 'VQSwitchColor' | 'LockSetting' | 'QVRScreenSync'
  | 'QVRHomePageSettings' | 'QVRHomeSceneSetting' | 'QVRHomeStylingSetting'
  // Switch button configuration
  | 'SwitchButtonSetting' | 'SwitchChooseDevice' | 'SwitchPercent' | 'SwitchChooseScene' | 'SwitchChooseDetails'
  | 'SwitchBtnFunction' | 'SwitchChooseMusicDevice' | 'SwitchChooseMusicAction' | 'SwitchChooseSceneDetails'
  | 'SwitchChooseMusicCotrollerScene' | 'SwitchBtnType'
  // Sensor settings
  | 'EditSensor' | 'EditSensorTime' | 'SensorChangeDevice' | 'SensorDetails' | 'EditSensorMode' | 'EditSeptumSensor'
  | 'SeptumSensorSetting' | 'SensorConstantIlluminanceParameter'
  // Sensor modes
  | 'EditSensorNew' | 'EditSensorNone' | 'EditSensorExist' | 'EditSensorConstantIlluminance' | 'EditSensorNormal'
  // Dynamic scenes and rhythm
  | 'RhythmSyncDevices' | 'EditDynamicScene' | 'SceneIcon' | 'DynamicCycle' | 'DynamicChangeDevice' | 'SelectScene'
  | 'RhythmNew' | 'DynamicSceneModel'
  // Timers and automations
  | 'AutoScene' | 'AddAutoScene' | 'EditTimer' | 'AddTimer' | 'TimerRepeat' | 'TimerChangeDevice' | 'TimerDetails'
  | 'TimerChangeScene' | 'SocketTimer' | 'EditSocketTimer'
  // Device settings
  | 'DeleteDevices' | 'SwitchAndSensorMoreSetting' | 'EditTime' | 'DeviceSetting' | 'SyncDevices' | 'ModelSelect'
  | 'CurrentSelect' | 'ResetDevice' | 'SyncLightSetting' | 'PowerAction' | 'PinSetting' | 'FrequencySelect'
  | 'DeviceConfigure' | 'DeviceConfigureScene' | 'DeviceConfigurePanel' | 'DeviceConfigureSensor'
  | 'DeviceOperationalStatus' | 'STNFCSetting' | 'LightLoadSetting'
  // Gateways and firmware
  | 'OtherPlatform' | 'Firmware' | 'FirmwareUpgrade' | 'GateWaySetting' | 'GateWayIPSetting' | 'Voice'
  | 'GateWayMoreSetting' | 'GateWayMethodSetting' | 'PaldrixSystemDetails' | 'GateWayUploadLog' | 'GateWayTypeSetting'
  | 'SyncDeviceAndScene' | 'SyncDevice' | 'SyncScene'
  // Members, areas and projects
  | 'AddMember' | 'ServiceInfo' | 'HomeMember' | 'AreaManagement' | 'AreaDetails' | 'DeviceList' | 'ChangeArea'
  | 'ProjectManagement' | 'Project' | 'UserManagement' | 'HomeMeshs' | 'ProjectRooms' | 'ProjectRoomDevices'
  | 'ProjectCloneChooseDevices'
  // Climate systems
  | 'AirSystemSetting' | 'AirSystem' | 'AirSetting' | 'AirTemperature' | 'AirGateWaySetting' | 'AirSchedule'
  | 'AirScheduleTime' | 'AirScheduleSetting' | 'NewAirSetting' | 'AirSwitchChoose' | 'OrvaneGateWaySetting'
  | 'OrvaneIpSetting' | 'OrvaneSetting' | 'OrvaneChooseAir' | 'AirMoreSetting' | 'HvacSetting' | 'HvacAssociate'
  | 'AllSystem'
  // Partner lamps and music
  | 'TesmireMode' | 'MusicaLightControl' | 'EditIngScene' | 'MusicSystem' | 'MusicSystemSetting' | 'EditIngTimer'
  | 'SelectSceneMode' | 'RuverizColorControl' | 'RuverizSensor' | 'EditRuverizSensorTime' | 'MusicControllerSetting'
  | 'MusicControllerSettingScene' | 'MusicControllerSelectScene' | 'RuverizSelectLevel'
  | 'MusicControllerMusicSetting'
  // RS-485 modules and bus systems
  | 'BusSystem' | 'Devices' | 'ModuleSetting' | 'SystemGateWaySetting' | 'SystemSetting' | 'AddRoom' | 'Modules485'
  | 'Module485Setting' | 'Module485Parameter' | 'Module485Events' | 'Module485EventSetting'
  | 'Module485ParameterSetting'
  // Tools and diagnostics
  | 'AboutUs' | 'Help' | 'AppSetting' | 'WebHelp' | 'ScanDeviceByQR' | 'ResetDeviceByQR' | 'MeshScan'
  | 'WirelessSetting' | 'SearchLightInfo' | 'SearchLights' | 'SearchLightsSetting' | 'SearchLightRoom'
  | 'AuxiliaryFunctions' | 'LightingProducts' | 'DiagnosticsCenter' | 'LightingProductInfo' | 'LightChangeHistoryData'
  | 'FaultDetection';

/** Not about the things of one home: they stay open while another becomes the current one. All others close. */
export const homeless: readonly string[] = [
  'Welcome', 'Main', 'Loop', 'Page1', 'Page2', 'Page3', 'Page4', 'Page5', 'Light',
  'Account', 'LoginNoHome', 'FindPwdPhone', 'FindPwdCode', 'FindPwd', 'Login', 'ForgetPassword', 'Register', 'LogoutAccount', 'ReLogin',
  'AboutUs', 'Help', 'AppSetting', 'WebHelp', 'WirelessSetting', 'MeshScan', 'ResetDeviceByQR',
  // Here homes are chosen, founded, joined and left.
  'HomeManagement', 'HomeDetails', 'NetManagement', 'NetDetails', 'AddHome', 'CreateHome', 'ScanQR',
  'UserManagement', 'HomeMember', 'AddMember', 'ServiceInfo', 'ProjectManagement', 'Project', 'ProjectRooms', 'HomeMeshs',
  // They go on with what the next home has.
  'RoomManagement', 'Scene',
] satisfies RouteName[];
