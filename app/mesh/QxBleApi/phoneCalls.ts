import type { PhoneCalls } from './types';

/** Lists every call that sends no frame into a mesh. All other calls do. */
export const phoneCalls: Record<keyof PhoneCalls, true> = {
  qxBleInit: true, qxRCTReady: true, setlibClearList: true, attrbutesManagementEnable: true, storageEnable: true, API_register_mesh_data_channel: true,
  switchNet: true, exitNet: true, joinNet: true, API_set_mesh_info: true, setMultiGatewayMeshID: true, setDataTransmitByBLE: true,
  setDataTransmitMeshID: true, setPhoneVAddr: true, setDeviceNum: true, appLayerRecvData: true, appLayerRecvDataMeshId: true,
  setFingerEnable: true, useSyncCmd: true, setRealMtu: true, setOtaPreRetransmitSeq: true,
  scanDevice: true, scanStopDevice: true, API_scan_discoverable_dev: true, scanNet: true, stopScanNet: true, scanMeshDevies: true,
  stopAdvertise: true, disconnect: true, requestConnectionPriority: true, setTouchAddr: true,
  startSocket: true, send: true, closeSocket: true,
  allDevices: true, allDevicesStatus: true, allDevicesGroup: true, API_clear_list: true, removeDevice: true,
  setDeviceHsl: true, setDeviceCtl: true, setDeviceLevel: true, setDeviceOnOff: true, setDeviceSceneToggle: true, getDeviceSceneToggle: true,
  setGroupOnoff: true, getVirtualAddr: true, getDeviceBean: true,
  groupNameManagementGet: true, initMeshGroupNameInfo: true, clearMeshGroupNameInfo: true, clearFingerPrint: true, startGroupNameUpdate: true,
  getCurrentGroupNameVersion: true, getNextGroupNameVersion: true,
  getVersion: true, goToMarket: true, saveJoinMethod: true, logLocal: true, qxTest: true, uploadLog: true, startDefaultScanMode: true,
  isAvilible: true, getPhoneMac: true, initAnalytics: true, toAppSetting: true, startSTNFC: true, readCurrent: true, writeCurrent: true,
  homekitAuth: true, allHomes: true, allRooms: true, openHomeApp: true, addAccessory: true, renameAccessory: true, assignAccessory: true, removeAccessory: true,
};
