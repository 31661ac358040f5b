import type { ComponentType } from 'react';

/** Parameters of the screens. A screen that is not listed here has none. */
export interface RouteParams {
  /** `tag` names the screen that opened it. */
  Main: { tag?: string } | undefined;
}

export type ParamsOf<Name extends RouteName> = Name extends keyof RouteParams ? RouteParams[Name] : undefined;

export interface ScreenModule {
  default: ComponentType;
}

type LoadScreen = () => ScreenModule | Promise<ScreenModule>;

/** `app/screens/routes.ts` adds those of all others. */
export interface RouteNames {
  core: 'Main';
}

export type RouteName = RouteNames[keyof RouteNames];

/** Filled by `app/screens/routes.ts`, so that the core doesn't depend on any screen. */
export const routes = {} as Record<RouteName, LoadScreen>;

/** Screens that are not about one home, and stay open when another one becomes the current one. All others close then. */
export const openAcrossHomes: readonly string[] = [
  'Welcome', 'Main', 'Page1', 'Page2', 'Page3', 'Page4', 'Page5', 'Light',
  'Account', 'LoginNoHome', 'FindPwdPhone', 'FindPwdCode', 'FindPwd', 'Login', 'ForgetPassword', 'Register', 'LogoutAccount', 'ReLogin',
  'AboutUs', 'Help', 'AppSetting', 'WebHelp', 'WirelessSetting', 'MeshScan', 'ResetDeviceByQR',
  // Screens to choose, create, join and leave homes.
  'HomeManagement', 'HomeDetails', 'NetManagement', 'NetDetails', 'AddHome', 'CreateHome', 'ScanQR',
  'UserManagement', 'HomeMember', 'AddMember', 'ServiceInfo', 'ProjectManagement', 'Project', 'ProjectRooms', 'HomeMeshs',
  // These continue with the data of the next home.
  'RoomManagement', 'Scene',
] satisfies RouteName[];
