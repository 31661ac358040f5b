import type {
  AirSystem2DeviceView, AirSystem2Record, AirSystemRecord, DeviceButtonRecord, DeviceRecord,
  DeviceSensor, DeviceUnit, DeviceUnitGroup, GroupRecord, GroupVersion, HomeCustomer, HomeRecord,
  MeshRecord, RhythmPoint, SceneRecord,
} from '../../core/types/cloud';
import type { Listed } from '../replies';
import { at } from './operation';
import type {
  AdvanceSceneDetailCreateReqImpl, AdvanceSceneSimpleCreateReqImpl, AirSystem2CreateReqImpl,
  AirSystem2DeviceCreateReqImpl, AirSystem2DevicePanelBindReqImpl, AirSystem2DevicePanelViewListReqParamsImpl,
  AirSystem2ListReqParamsImpl, AirSystem2UpdateReqImpl, AirSystemControlReqImpl, AirSystemCreateReqImpl,
  AirSystemListReqParamsImpl, AirSystemUpdateReqImpl, CaptchaReceiver, DeviceButtonCreateReqImpl,
  DeviceButtonListReqParamsImpl, DeviceButtonUpdateReqImpl, DeviceCreateReqImpl, DeviceListReqParamsImpl,
  DeviceSensorCreateReqImpl, DeviceSensorListReqParamsImpl, DeviceUnitCreateReqImpl, DeviceUnitGroupCreateReqImpl,
  DeviceUnitGroupListReqParamsImpl, DeviceUnitGroupUpdateReqImpl, DeviceUnitListReqParamsImpl, DeviceUnitUpdateReqImpl,
  DeviceUnitsDeleteReqImpl, DeviceUpdateReqImpl, GroupCreateReqImpl, GroupGetByParamReqParamsImpl,
  GroupGroupCreateReqImpl, GroupListReqParamsImpl, GroupUpdateReqImpl, GroupVersionCreateReqImpl,
  GroupVersionListReqParamsImpl, HomeCreateReqImpl, HomeGatewayListReqParamsImpl, HomeListReqParamsImpl,
  HomeUpdateReqImpl, MeshCreateReqImpl, MeshListByParamReqParamsImpl, MeshUpdateReqImpl, RhythmCreateReqImpl,
  RhythmListReqParamsImpl, RhythmUpdateReqImpl, SceneCreateReqImpl, SceneGetByParamReqParamsImpl,
  SceneItemUpdateReqImpl, SceneListReqParamsImpl, SceneUpdateReqImpl, SendCaptchaToHomeOwnerReqImpl,
  SendCaptchaWhenDeleteHomeWithOwnerReqImpl, SortsUpdateReqImpl, VerifyCaptchaToHomeOwnerReqImpl,
} from './requests';

/** The home resources of the cloud. Segments are the server's, letter for letter. */
export const homeApiV5 = {
  health: at('/health').get(),

  // homes
  homeCreate: at('/api-home/v5/homes').postNew<HomeCreateReqImpl, HomeRecord>('homes'),
  homeList: at('/api-home/v5/homes').get<HomeListReqParamsImpl, Listed<'homes'>>(),
  homeGet: at('/api-home/v5/homes/:homeUid').get<never, HomeRecord>(),
  homeCustomerGet: at('/api-home/v5/homes/:homeUid/customer').get<never, HomeCustomer>(),
  homeUpdate: at('/api-home/v5/homes/:homeUid').put<HomeUpdateReqImpl>(),
  homeWithOwnerDeleteSendCaptcha: at('/api-home/v5/homes/:homeUid/deleteWithOwner/captcha').get(),
  sendCaptchaToHomeOwner: at('/api-home/v5/homes/:homeUid/homeOwnerCaptcha').post<SendCaptchaToHomeOwnerReqImpl, CaptchaReceiver>(),
  verifyCaptchaToHomeOwner: at('/api-home/v5/homes/:homeUid/homeOwnerCaptcha/verify').post<VerifyCaptchaToHomeOwnerReqImpl>(),
  homeNoOwnerDelete: at('/api-home/v5/homes/:homeUid/noOwner').delete(),
  homeWithOwnerDelete: at('/api-home/v5/homes/:homeUid/withOwner').delete<{ captcha: string }>(),
  sendCaptchaWhenDeleteHomeWithOwner: at('/api-home/v5/homes/:homeUid/deleteHomeWithOwner/captcha').post<SendCaptchaWhenDeleteHomeWithOwnerReqImpl, CaptchaReceiver>(),
  homeGetByDevice: at('/api-home/v5/homes/:homeUid/bdAddr/:bdAddr').get(),
  getHomeConfigByDevice: at('/api-home/v5/homes/config/:homeUid/bdAddr/:bdAddr').get(),

  // meshes (areas) of a home
  meshCreate: at('/api-home/v5/homes/:homeUid/meshs').postNew<MeshCreateReqImpl, MeshRecord>('meshs'),
  meshUpdate: at('/api-home/v5/homes/meshs/:meshUid').put<MeshUpdateReqImpl>(),
  meshGetByParam: at('/api-home/v5/homes/:homeUid/meshs/meshId/:meshId').get<never, MeshRecord>(),
  homeMeshGet: at('/api-home/v5/homes/meshs/:meshUid').get<never, MeshRecord>(),
  homeMeshList: at('/api-home/v5/homes/:homeUid/meshs').get<never, Listed<'meshs'>>(),
  meshListByParam: at('/api-home/v5/homes/meshs/meshId/:meshId').get<MeshListByParamReqParamsImpl, Listed<'meshs'>>(),
  meshDelete: at('/api-home/v5/homes/:homeUid/meshs/meshId/:meshId').delete(),

  // air systems, first generation: gateways and units in one list
  airSystemCreate: at('/api-home/v5/homes/:homeUid/airSystems').postNew<AirSystemCreateReqImpl, AirSystemRecord>('airSystems'),
  airSystemUpdate: at('/api-home/v5/homes/airSystems/:uid').put<AirSystemUpdateReqImpl>(),
  airSystemControl: at('/api-home/v5/homes/airSystems/:uid/control').put<AirSystemControlReqImpl>(),
  airSystemGet: at('/api-home/v5/homes/airSystems/:uid').get<never, AirSystemRecord>(),
  airSystemGetByParam: at('/api-home/v5/homes/:homeUid/airSystems/index/:index/systemType/:systemType').get<never, AirSystemRecord>(),
  airSystemList: at('/api-home/v5/homes/:homeUid/airSystems').get<AirSystemListReqParamsImpl, Listed<'airSystems'>>(),
  airSystemDelete: at('/api-home/v5/homes/airSystems/:uid').delete(),

  // air systems, second generation: gateways by name, their units, the panels that drive them
  airSystem2Create: at('/api-home/v5/homes/:homeUid/airSystem2s').postNew<AirSystem2CreateReqImpl, AirSystem2Record>('airSystems'),
  airSystem2Update: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name').put<AirSystem2UpdateReqImpl>(),
  airSystem2Get: at('/api-home/v5/homes/airSystem2s/:uid').get<never, AirSystem2Record>(),
  airSystem2GetByParam: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name').get<never, AirSystem2Record>(),
  airSystem2List: at('/api-home/v5/homes/:homeUid/airSystem2s').get<AirSystem2ListReqParamsImpl, { airSystems: AirSystem2Record[] }>(),
  airSystem2Delete: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name').delete(),
  airSystem2DeviceCreate: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name/devices').post<AirSystem2DeviceCreateReqImpl, AirSystem2DeviceView>(),
  airSystem2DeviceUpdate: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name/devices/index/:index').put<AirSystemUpdateReqImpl>(),
  airSystem2DeviceControl: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name/devices/index/:index/control').put<AirSystemControlReqImpl>(),
  airSystem2DeviceGet: at('/api-home/v5/homes/airSystem2s/devices/:uid').get<never, AirSystem2DeviceView>(),
  airSystem2DeviceGetByParam: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name/devices/index/:index').get<never, AirSystem2DeviceView>(),
  airSystem2DeviceList: at('/api-home/v5/homes/:homeUid/airSystem2s/devices').get<never, Listed<'airSystemDevices'>>(),
  airSystem2DeviceDelete: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name/devices/index/:index').delete(),
  airSystem2DeviceViewGet: at('/api-home/v5/homes/airSystem2s/deviceViews/:uid').get<never, AirSystem2DeviceView>(),
  airSystem2DeviceViewGetByParam: at('/api-home/v5/homes/:homeUid/airSystem2s/name/:name/deviceViews/index/:index').get<never, AirSystem2DeviceView>(),
  airSystem2DeviceViewList: at('/api-home/v5/homes/:homeUid/airSystem2s/deviceViews').get<never, Listed<'airSystemDevices'>>(),
  airSystem2DevicePanelPut: at('/api-home/v5/homes/airSystem2s/devices/panels').put<AirSystem2DevicePanelBindReqImpl>(),
  airSystem2DevicePanelRemote: at('/api-home/v5/homes/airSystem2s/devices/panels/remote').put(),
  airSystem2DevicePanelGet: at('/api-home/v5/homes/airSystem2s/devices/panels/:uid').get(),
  airSystem2DevicePanelList: at('/api-home/v5/homes/airSystem2s/devices/panels').get(),
  airSystem2DevicePanelDelete: at('/api-home/v5/homes/airSystem2s/devices/panels/:uid').delete(),
  airSystem2DevicePanelDeleteByParam: at('/api-home/v5/homes/:homeUid/airSystem2s/airSystemName/:airSystemName/devices/index/:index/panels/bda/:bda').delete(),
  airSystem2DevicePanelDeleteByDevice: at('/api-home/v5/homes/:homeUid/airSystem2s/airSystemName/:airSystemName/devices/index/:index/panels').delete(),
  airSystem2DevicePanelDeleteByBda: at('/api-home/v5/homes/:homeUid/airSystem2s/devices/panels/bda/:bda').delete(),
  airSystem2DevicePanelViewGet: at('/api-home/v5/homes/airSystem2s/devices/panels/views/:uid').get(),
  airSystem2DevicePaneViewlList: at('/api-home/v5/homes/:homeUid/airSystem2s/devices/panels/views').get<AirSystem2DevicePanelViewListReqParamsImpl, Listed<'panels'>>(),

  // devices
  deviceCreate: at('/api-home/v5/homes/:homeUid/meshs/devices').post<DeviceCreateReqImpl, DeviceRecord>(),
  deviceUpdate: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr').put<DeviceUpdateReqImpl>(),
  deviceGetByParam: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr').get<never, DeviceRecord>(),
  deviceList: at('/api-home/v5/homes/:homeUid/meshs/devices').get<DeviceListReqParamsImpl, Listed<'devices'>>(),
  deviceDeleteByParam: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr').delete(),
  deviceIconCreate: at('/api-home/v5/homes/:homeUid/meshs/devices/bda/:bda/icons').post(),
  deviceIconGet: at('/api-home/v5/homes/meshs/devices/icons/:uid').get(),
  deviceIconGetByParam: at('/api-home/v5/homes/:homeUid/meshs/devices/bda/:bda/icons/index/:index').get(),
  deviceIconList: at('/api-home/v5/homes/:homeUid/meshs/devices/icons').get(),
  deviceIconDeleteByParam: at('/api-home/v5/homes/:homeUid/meshs/devices/bda/:bda/icons/index/:index').delete(),

  // buttons
  deviceButtonCreate: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/buttons').post<DeviceButtonCreateReqImpl, DeviceButtonRecord>(),
  deviceButtonUpdate: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/buttons/index/:index/action/:action').put<DeviceButtonUpdateReqImpl>(),
  deviceButtonCMDUpdate: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/buttons/index/:index/action/:action/cmds').put(),
  deviceButtonGetByParam: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/buttons/index/:index/action/:action').get<never, DeviceButtonRecord>(),
  deviceButtonList: at('/api-home/v5/homes/:homeUid/meshs/devices/buttons').get<DeviceButtonListReqParamsImpl, Listed<'deviceButtons'>>(),
  deviceButtonDeleteByParam: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/buttons/index/:index/action/:action').delete(),

  // units and their groups
  deviceUnitCreate: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/units').post<DeviceUnitCreateReqImpl, DeviceUnit>(),
  deviceUnitUpdate: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/units/unit/:unit').put<DeviceUnitUpdateReqImpl>(),
  deviceUnitsDelete: at('/api-home/v5/homes/:homeUid/meshs/devices/units/delete').put<DeviceUnitsDeleteReqImpl>(),
  deviceUnitGetByParam: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/units/unit/:unit').get<never, DeviceUnit>(),
  deviceUnitList: at('/api-home/v5/homes/:homeUid/meshs/devices/units').get<DeviceUnitListReqParamsImpl, Listed<'deviceUnits'>>(),
  deviceUnitDelete: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/units/unit/:unit').delete(),
  deviceUnitGroupCreate: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/units/unit/:unit/groups').post<DeviceUnitGroupCreateReqImpl, DeviceUnitGroup>(),
  deviceUnitGroupUpdate: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/units/unit/:unit/groups').put<DeviceUnitGroupUpdateReqImpl>(),
  deviceUnitGroupList: at('/api-home/v5/homes/:homeUid/meshs/devices/units/groups').get<DeviceUnitGroupListReqParamsImpl, Listed<'deviceUnitGroups'>>(),
  deviceUnitGroupDeleteByParam: at('/api-home/v5/homes/:homeUid/meshs/devices/bdAddr/:bdAddr/units/unit/:unit/groups/groupId/:groupId').delete(),

  // groups
  groupCreate: at('/api-home/v5/homes/:homeUid/groups').postNew<GroupCreateReqImpl, GroupRecord>('groups'),
  groupGroupCreate: at('/api-home/v5/homes/:homeUid/groups/group')
    .postNew<GroupGroupCreateReqImpl, GroupRecord>('groups', '/api-home/v5/homes/:homeUid/groups'),
  groupUpdate: at('/api-home/v5/homes/:homeUid/groups/groupId/:groupId').put<GroupUpdateReqImpl>(),
  groupGetByParam: at('/api-home/v5/homes/:homeUid/groups/groupId/:groupId').get<GroupGetByParamReqParamsImpl, GroupRecord>(),
  groupList: at('/api-home/v5/homes/:homeUid/groups').get<GroupListReqParamsImpl, Listed<'groups'>>(),
  groupDeleteByParam: at('/api-home/v5/homes/:homeUid/groups/groupId/:groupId').delete<GroupGetByParamReqParamsImpl>(),
  groupVersionCreate: at('/api-home/v5/homes/:homeUid/groups/groupId/:groupId/version').post<GroupVersionCreateReqImpl, GroupVersion>(),
  groupVersionUpdate: at('/api-home/v5/homes/:homeUid/groups/groupId/:groupId/version').put<GroupVersionCreateReqImpl>(),
  groupVersionGetByParam: at('/api-home/v5/homes/:homeUid/groups/groupId/:groupId/version').get<GroupGetByParamReqParamsImpl, GroupVersion>(),
  groupVersionList: at('/api-home/v5/homes/:homeUid/groups/version').get<GroupVersionListReqParamsImpl, Listed<'groupVersions'>>(),
  groupVersionDeleteByParam: at('/api-home/v5/homes/:homeUid/groups/groupId/:groupId/version').delete(),

  // rhythms
  rhythmCreate: at('/api-home/v5/homes/:homeUid/rhythms').postNew<RhythmCreateReqImpl, RhythmPoint>('rhythms'),
  rhythmUpdate: at('/api-home/v5/homes/rhythms/:uid').put<RhythmUpdateReqImpl>(),
  rhythmList: at('/api-home/v5/homes/:homeUid/rhythms').get<RhythmListReqParamsImpl, Listed<'rhythms'>>(),
  rhythmDelete: at('/api-home/v5/homes/rhythms/:uid').delete(),

  // scenes
  sceneCreate: at('/api-home/v5/homes/:homeUid/scenes').postNew<SceneCreateReqImpl, SceneRecord>('scenes'),
  sceneUpdate: at('/api-home/v5/homes/:homeUid/scenes/sceneId/:sceneId').put<SceneUpdateReqImpl>(),
  sceneItemUpdate: at('/api-home/v5/homes/:homeUid/scenes/sceneId/:sceneId/items').put<SceneItemUpdateReqImpl>(),
  sceneGetByParam: at('/api-home/v5/homes/:homeUid/scenes/sceneId/:sceneId').get<SceneGetByParamReqParamsImpl, SceneRecord>(),
  sceneList: at('/api-home/v5/homes/:homeUid/scenes').get<SceneListReqParamsImpl, Listed<'scenes'>>(),
  sceneDeleteByParam: at('/api-home/v5/homes/:homeUid/scenes/sceneId/:sceneId').delete<SceneGetByParamReqParamsImpl>(),

  // sensor actions
  deviceSensorCreate: at('/api-home/v5/homes/:homeUid/devices/bdAddr/:bdAddr/sensors').postNew<DeviceSensorCreateReqImpl, DeviceSensor>('sensors', '/api-home/v5/homes/:homeUid/devices/sensors'),
  deviceSensorUpdate: at('/api-home/v5/homes/devices/sensors/:uid').put<DeviceSensorCreateReqImpl>(),
  sensorGet: at('/api-home/v5/homes/devices/sensors/:uid').get<never, DeviceSensor>(),
  deviceSensorList: at('/api-home/v5/homes/:homeUid/devices/sensors').get<DeviceSensorListReqParamsImpl, Listed<'sensors'>>(),
  sensorDelete: at('/api-home/v5/homes/devices/sensors/:uid').delete(),

  // display order
  sortsUpdate: at('/api-home/v5/homes/:homeUid/sorts').put<SortsUpdateReqImpl>(),

  // dynamic scenes
  advanceSceneDetailCreate: at('/api-home/v5/homes/:homeUid/advanceSceneDetail').post<AdvanceSceneDetailCreateReqImpl>(),
  advanceSceneDetailGetByParam: at('/api-home/v5/homes/:homeUid/advanceSceneDetail').get<never, { text: string }>(),
  advanceSceneDetailGet: at('/api-home/v5/homes/advanceSceneDetail/:uid').get<never, { text: string }>(),
  advanceSceneDetailGetByDevice: at('/api-home/v5/homes/:homeUid/advanceSceneDetail/bdAddr/:bdAddr').get<never, { text: string }>(),
  advanceSceneSimpleCreate: at('/api-home/v5/homes/:homeUid/advanceSceneSimple').post<AdvanceSceneSimpleCreateReqImpl>(),
  advanceSceneSimpleGetByParam: at('/api-home/v5/homes/:homeUid/advanceSceneSimple').get<never, { text: string }>(),
  advanceSceneSimpleGet: at('/api-home/v5/homes/advanceSceneSimple/:uid').get<never, { text: string }>(),
  advanceSceneSimpleGetByDevice: at('/api-home/v5/homes/:homeUid/advanceSceneSimple/bdAddr/:bdAddr').get<never, { text: string }>(),

  // gateways
  homeGatewayList: at('/api-home/v5/homes/:homeUid/gateway').get<HomeGatewayListReqParamsImpl, Listed<'homeGateways'>>(),
};
