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

/** `app/screens/routes.ts` adds those of all others. */
export interface RouteNames {
  core: 'Main';
}

export type RouteName = RouteNames[keyof RouteNames];

/** Filled by `app/screens/routes.ts`, so that the core names no screen. */
export const routes = {} as Record<RouteName, LoadScreen>;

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
