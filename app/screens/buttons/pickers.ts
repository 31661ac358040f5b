import type { ButtonDeviceTarget, ButtonSceneTarget, ButtonTargetItem } from '../../core/types/vendor';

/** Parameters of the pages on which the user chooses what a key, a sensor or a module does. */

export type TargetKind = 'light' | 'curtain';

/** Receives the chosen targets, which replace all of this kind that the key controlled. */
export type TakeTargets = (targets: ButtonTargetItem[], kind: TargetKind | 'scene') => void;

export interface Music {
  musicIndex: number;
  musicSceneName: string;
}

export interface MusicAction {
  /** One of the `BTN_FUNC_ACTION_…` numbers; undefined while none is chosen. */
  musicAction?: number;
  musicActionName: string;
}

declare module '../../core/routes' {
  interface RouteParams {
    SwitchBtnFunction: {
      /** One of the `BTN_FUNC_…` numbers; 0 while none is chosen. */
      btnFunc: number;
      /** Who opens it: a sensor and a module can do less than a key. */
      tag: 'SwitchButtonSetting' | 'EditSensorNormal' | 'Module485EventSetting';
      /** Called when the page closes, by whichever way. */
      callback: (btnFunc: number) => void;
    };
    SwitchBtnType: {
      /** One of the `BTN_TYPE_…` numbers. */
      btnType: number;
      /** Called when the page closes, by whichever way. */
      callback: (btnType: number) => void;
    };
    SwitchPercent: {
      buttonFun: number;
      percent: number;
      callback: (percent: number) => void;
    };
    SwitchChooseDevice: {
      apperanceType: TargetKind;
      /** What it controls so far. */
      chooseData: readonly ButtonTargetItem[];
      buttonFun: number;
      /** The panel takes several targets in one command. */
      isNew: boolean;
      /** The panel's room, which is listed before the others. */
      roomId?: number;
      /** True if opened by `SwitchChooseDetails`, which sets the values of a custom key. */
      hasValues?: boolean;
      callback: TakeTargets;
    };
    SwitchChooseDetails: {
      /** Devices that already have a state for this key include it. */
      devices: readonly ButtonDeviceTarget[];
      apperanceType: TargetKind;
      roomId?: number;
      callback: TakeTargets;
    };
    /** One scene; for `BTN_FUNC_CUSTOM` two that run one after the other. */
    SwitchChooseScene:
      | { buttonFun?: number; sceneId?: number; chooseData?: undefined; callback: (sceneId: number, name?: string) => void }
      | { buttonFun: number; sceneId?: undefined; chooseData: readonly ButtonTargetItem[]; callback: TakeTargets };
    SwitchChooseSceneDetails: {
      /** In the order in which they run. */
      chooseData: readonly ButtonSceneTarget[];
      callback: TakeTargets;
    };
    SwitchChooseMusicDevice: {
      musicDeviceId?: string;
      musicDevices: readonly { uuid: string; name: string }[];
      callback: (musicDeviceId?: string) => void;
    };
    SwitchChooseMusicAction: MusicAction & {
      /** Called when the page closes, by whichever way. */
      callback: (chosen: MusicAction) => void;
    };
    /** Which of its tracks a music controller plays. */
    SwitchChooseMusicCotrollerScene: Music & {
      /** The controller. */
      item: Pick<ButtonDeviceTarget, 'controlId'>;
      /** Called when the page closes, by whichever way. Without a track the index is -1 and the name empty. */
      callback: (chosen: Music) => void;
    };
  }
}
