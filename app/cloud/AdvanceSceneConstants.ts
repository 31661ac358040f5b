import { perHome } from '../core/lifetimes';

/** Address and firmware level of the home gateway, and numbers and names for its dynamic scenes and timers. */
export const AdvanceSceneConstants = perHome(() => ({
  /** Address of the gateway that keeps the scene document; empty while none is known. */
  HOMEKIT_GATEWAY_BTADDR: '',
  /** Firmware level as text; empty while none is known. */
  HOMEKIT_GATEWAY_VERSION: '3.9',
  IS_DYNAMIC_SCENE_BLE: false,
}), {
  // actions that start what is kept outside the scene document
  ADVANCE_ACTION_SCENE: 'scene',
  ADVANCE_ACTION_SCENE_AUTO: 'sceneAuto',
  ADVANCE_ACTION_CASTREL_SCENE: 'castrelScene',
  ADVANCE_ACTION_BRISELL_MUSIC_LIST_SCENE: 'harluneMusicSelectList',
  ADVANCE_ACTION_BRISELL_MUSIC_PLAY_SCENE: 'harluneMusicPlay',

  /** The patterns that a dynamic scene can follow. */
  ADVANCE_MODEL_ID1: 0, ADVANCE_MODEL_ID2: 1, ADVANCE_MODEL_ID3: 2, ADVANCE_MODEL_ID4: 3, ADVANCE_MODEL_ID5: 4, ADVANCE_MODEL_ID6: 5,
  ADVANCE_MODEL_ID7: 6, ADVANCE_MODEL_ID8: 7, ADVANCE_MODEL_ID9: 8, ADVANCE_MODEL_ID10: 9, ADVANCE_MODEL_ID11: 10, ADVANCE_MODEL_ID12: 11,
  ADVANCE_MODEL_ID13: 12, ADVANCE_MODEL_ID14: 13, ADVANCE_MODEL_ID15: 14, ADVANCE_MODEL_ID16: 15, ADVANCE_MODEL_ID17: 16, ADVANCE_MODEL_ID18: 17,

  /** Below it are the ids of timers. */
  ADVANCE_SCENE_STATIC_ID_START: 10000,

  /** Gateways above this level work with the newer cloud services. */
  HOMEKIT_GATEWAY_VERSION_SINGLE_MESH: 0,
});
