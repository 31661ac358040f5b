/** What dynamic scenes, timers and air systems know of the home gateway. The fields change while the app runs. */
export const AdvanceSceneConstants = {
  /** Address of the gateway that keeps the scene document; empty while none is known. */
  HOMEKIT_GATEWAY_BTADDR: '',
  /** Firmware level as text; empty while none is known. */
  HOMEKIT_GATEWAY_VERSION: '3.9',
  HOMEKIT_GATEWAY_VERSION_SINGLE_MESH: 0,
  IS_DYNAMIC_SCENE_BLE: false,
};
