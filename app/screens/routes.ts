import { routes } from '../core/routes';

/** A route opens once its screen stands here; until then a tap that leads there does nothing. Each loads when it is first opened. */
Object.assign(routes, {
  // The first screen is part of the first load, and stands at once.
  Welcome: () => require('./core/Welcome') as typeof import('./core/Welcome'),
  Main: () => import('./core/Main'),
  Login: () => import('./account/Login'),
  Register: () => import('./account/Register'),
  ReLogin: () => import('./account/ReLogin'),
  ForgetPassword: () => import('./account/ForgetPassword'),
  LoginNoHome: () => import('./account/LoginNoHome'),
  Account: () => import('./account/Account'),
  LogoutAccount: () => import('./account/LogoutAccount'),
  FindPwdPhone: () => import('./account/FindPwdPhone'),
  FindPwdCode: () => import('./account/FindPwdCode'),
  FindPwd: () => import('./account/FindPwd'),
  Loop: () => import('./core/Loop'),
  Page1: () => import('./home/Page1'),
  Page5: () => import('./home/Page5'),
  Page2: () => import('./lights/Page2'),
  CurrentSelect: () => import('./lights/CurrentSelect'),
  FrequencySelect: () => import('./lights/FrequencySelect'),
  PowerAction: () => import('./lights/PowerAction'),
  LockSetting: () => import('./panels/LockSetting'),
  EditSeptumSensor: () => import('./sensors/EditSeptumSensor'),
  SeptumSensorSetting: () => import('./sensors/SeptumSensorSetting'),
  SyncDevices: () => import('./devices/SyncDevices'),
  SyncLightSetting: () => import('./devices/SyncLightSetting'),
  RhythmSyncDevices: () => import('./devices/RhythmSyncDevices'),
  SyncCurtainSetting: () => import('./curtains/SyncCurtainSetting'),
} satisfies typeof routes);
