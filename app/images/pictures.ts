import { iconLists, musicSceneIcons, type PictureName } from '../core/iconFiles';
import {
  checkMark, colourDots, colourWheel, curtains, devices, news, noCheckMark, remoteFaces, remotes, segment, slats, thumb, toggle, wallPanel,
} from './devices';
import type { SetIcon } from './icons.generated';
import { lamp, lampGroup } from './lamps';
import { accent, dots, icon, picture, quiet, type Picture } from './picture';
import { background, brand, card, menu, modeBars, painting, strips } from './surfaces';

/** Get up, sleep, come home … by a scene's `icon`. */
const scenes: SetIcon[] = [
  'sofa', 'sunrise', 'moon', 'house', 'power', 'clapperboard', 'book-open', 'door-open', 'coffee', 'baby', 'music', 'star',
  'lightbulb', 'lightbulb-off',
];
/** Warmth, aurora, bonfire, sunny, cherry blossom, purple dream, spring tides. */
const musicScenes = [
  painting('heart', '#F2A65A', '#C8553D'), painting('sparkles', '#2FA98C', '#23406E'), painting('flame', '#E8632C', '#6E1F1F'), painting('sun', '#F5C04A', '#E08A2E'),
  painting('flower-2', '#F2A7BF', '#B8567C'), painting('moon-star', '#8B6BD9', '#3C2A78'), painting('waves', '#5BB8D6', '#24618E'),
];
const ownMusicScenes: SetIcon[] = ['music', 'party-popper', 'heart', 'coffee', 'leaf', 'star'];
const ownMusicColours = [['#5B7FD9', '#2B3F7E'], ['#D96B9A', '#7A2C5C'], ['#E37B6B', '#8A3030'], ['#C79A6B', '#6B4423'], ['#6FB07A', '#2C5E3A'], ['#E0B04A', '#8A5A1E']];
/** By an air unit's `mode`. */
const airModes: (SetIcon | undefined)[] = ['fan', 'sun', 'snowflake', 'refresh-cw', undefined, undefined, undefined, 'droplets', 'power'];

function each<Names extends readonly string[]>(names: Names, draw: (index: number) => Picture) {
  return Object.fromEntries(names.flatMap((name, index) => (name ? [[name, draw(index)]] : []))) as Record<Exclude<Names[number], ''>, Picture>;
}

/** What each picture of the app looks like. */
export const pictures: Record<PictureName, Picture> = {
  // Main tabs
  TAB_NOR1: quiet('house'), TAB_PRE1: accent('house'),
  TAB_NOR2: quiet('lightbulb'), TAB_PRE2: accent('lightbulb'),
  TAB_NOR3: quiet('blinds'), TAB_PRE3: accent('blinds'),
  TAB_NOR4: quiet('radar'), TAB_PRE4: accent('radar'),
  TAB_NOR5: quiet('user-round'), TAB_PRE5: accent('user-round'),
  TAB_NOR5_OTA: picture(...quiet('user-round').layers, news), TAB_PRE5_OTA: picture(...accent('user-round').layers, news),

  // Brand and ground
  BG_IMAGE: background, LAND_LOGO: brand, HOME_ICON_LOGO: brand,

  // Finding one's way
  ARROW_ICON_LEFT: icon('chevron-left'), ARROW_ICON_RIGHT: icon('chevron-right'), ARROW_ICON_UP: icon('chevron-up'), ARROW_ICON_DOWN: icon('chevron-down'),
  SCENE_ICON_SHEBEI_UP: icon('chevron-up'), SCENE_ICON_SHEBEI_DOWN: icon('chevron-down'), JIANTOU_ICON: icon('arrow-right'),
  KTLB_ICON_LEFT: icon('chevron-left'), KTLB_ICON_RIGHT: icon('chevron-right'), KT_ICON_JT_UP: icon('chevron-up'), KT_ICON_JT_DOWN: icon('chevron-down'),
  CONTROL_OTC_ICON_LEFT: icon('minus'), CONTROL_OTC_ICON_RIGHT: icon('plus'), CONTROL_OTC_ICON_DOWN: icon('minus'), CONTROL_OTC_ICON_UP: icon('plus'),
  CONTROL_OTC_ICON_SMALL: icon('minus'), CONTROL_OTC_ICON_IG: icon('plus'),

  // Choosing and doing
  CHOOSE_ICON_PRE: checkMark, CHOOSE_ICON_NOR: noCheckMark, ICON_PRE: checkMark, ICON_DANXUAN: noCheckMark, ICON_XUANZE: checkMark,
  IE_ICON_SELECT: accent('check'), KT_ICON_MS_SELECT: accent('check'),
  SET_ICON_MORE: dots('ellipsis'), ADD_ICON: icon('plus'), CG_ADD_ICON: icon('circle-plus'), KT_ICON_RC_ADD: icon('circle-plus'), DSF_ICON_ADD: icon('circle-plus'),
  HOME_ADD_SCENE: icon('circle-plus'), HOME_ICON_ADD: icon('circle-plus'), ICON_CHANGJING_ADD: icon('circle-plus'),
  DELETE_ICON: quiet('circle-x'), ICON_DELETE: icon('trash-2'), ICON_QX_DELETE: icon('list-x'), LAMP_ICON_DELETE: icon('circle-minus', 'warn'),
  ICON_BIANJI: icon('pencil'), ICON_NAME: icon('pencil'), ICON_MOVE: icon('arrow-up-down'), PAIXU_ICON: dots('grip-horizontal', 'quiet'), PAIXU1_ICON: dots('grip-horizontal', 'quiet'),
  ICON_HELP: icon('circle-help'), ZHUTI_ICON_SCAN: icon('scan-qr-code'), ICO_CLONE: icon('copy'), NOT_EDIT: quiet('pencil-off'),
  DISPLAY_ICON: icon('eye'), SECRECY_ICON: quiet('eye-off'), ICON_DISPLAY: icon('eye'), ICON_SECRECY: quiet('eye-off'), SWITCH_SHOW: icon('eye'), SWITCH_HIDDEN: quiet('eye-off'),
  POWER_ICON: icon('power'), RC_ICON_POWER: icon('power'), CONTROL_LAMP_ICON_ALLON: toggle(true), CONTROL_LAMP_ICON_ALLOFF: toggle(false),
  SJGN_ICON_DK: icon('power'), SJGN_ICON_GB: icon('power-off'), SJGN_ICON_QH: icon('repeat'),

  // What is added
  ADD_ICON_BG: menu, ADD_ICON_BG1: menu, ADD_ICON_SB: icon('lightbulb'), ADD_ICON_CLDJ: icon('blinds'), ADD_ICON_CGQ: icon('radar'),
  ADD_ICON_PLTJ: icon('list-plus'), ADD_ICON_BZ: icon('circle-help'),

  // Lamps, dark and lit
  LAMP_OFF: lamp('plain', false), LAMP_ON: lamp('plain', true), LAMP_OFF_BRIGHT: lamp('dimmable', false), LAMP_ON_BRIGHT: lamp('dimmable', true),
  LAMP_OFF_OTC: lamp('temperature', false), LAMP_ON_OTC: lamp('temperature', true), LAMP_OFF_RGB: lamp('colour', false), LAMP_ON_RGB: lamp('colour', true),
  LAMP_OFF_BRIGHTG: lampGroup('plain', false), LAMP_ON_BRIGHTG: lampGroup('plain', true),
  LAMP_OFF_JIELV: lamp('rhythm', false), LAMP_ON_JIELV: lamp('rhythm', true), LAMP_OFF_JIELV_G: lampGroup('rhythm', false), LAMP_ON_JIELV_G: lampGroup('rhythm', true),
  LAMP_OFFLINE: quiet('lightbulb-off'), LAMP_ICON_OFF: lamp('plain', false),
  LAMP_ICON_ON_NOR: lamp('plain', false), LAMP_ICON_ON_PRE: lamp('plain', true), LAMP_ICON_BRIGHT_NOR: lamp('dimmable', false), LAMP_ICON_BRIGHT_PRE: lamp('dimmable', true),
  LAMP_ICON_OTC_NOR: lamp('temperature', false), LAMP_ICON_OTC_PRE: lamp('temperature', true), LAMP_ICON_RGB_NOR: lamp('colour', false), LAMP_ICON_RGB_PRE: lamp('colour', true),
  LAMPGROUP_ICON_OFF: lampGroup('plain', false), LAMPGROUP_ICON_ON: lampGroup('plain', true),
  LAMP_ON_NOR: lamp('plain', false), LAMP_ON_PRE: lamp('plain', true), LAMP_BRIGHT_NOR: lamp('dimmable', false), LAMP_BRIGHT_PRE: lamp('dimmable', true),
  LAMP_OTC_NOR: lamp('temperature', false), LAMP_OTC_PRE: lamp('temperature', true), LAMP_RGB_NOR: lamp('colour', false), LAMP_RGB_PRE: lamp('colour', true),
  DEVICESE_LAMP_OFF: lamp('plain', false), DEVICESE_LAMP_ON: lamp('plain', true), DEVICESE_LAMP_OFF_BRIGHT: lamp('dimmable', false), DEVICESE_LAMP_ON_BRIGHT: lamp('dimmable', true),
  DEVICESE_LAMP_OFF_OCT: lamp('temperature', false), DEVICESE_LAMP_ON_OTC: lamp('temperature', true), DEVICESE_LAMP_OFF_RGB: lamp('colour', false), DEVICESE_LAMP_ON_RGB: lamp('colour', true),
  LIGHT_ICON_CZ: icon('locate-fixed'), CARD_SHEBEI: card,

  // Light controls
  CONTROL_LAMP_ICON_RGB: colourDots, CONTROL_RGB_ICON: icon('palette'), HSL_ICON: colourWheel, CONTROL_OTC_ICON: icon('thermometer-sun'), RGB_CW_ICON: icon('repeat'),
  CONTROL_BRIGH_ICON_DARK: quiet('sun-dim'), CONTROL_BRIGH_ICON_BRIGHT: icon('sun'),
  CONTROL_BRIGH_ICON_BUTTON: thumb, CONTROL_OTC_ICON_BUTTON: thumb, CONTROL_RGB_ICON_BUTTON: thumb, CONTROL_CURTAIN_ICON_BUTTON: thumb,
  ...strips,

  // Curtains
  CURTAIN_ICON: curtains.sideOpen, CURTAIN_ICON_CLOSE: curtains.sideClosed, CURTAIN1_ICON: curtains.rollerOpen, CURTAIN1_ICON_CLOSE: curtains.rollerClosed,
  HOME_ICON_CHUANG_PRE: curtains.sideOpen, HOME_ICON_CHUANG_CLOSE: curtains.sideClosed, HOME_ICON_CHUANG1_PRE: curtains.rollerOpen, HOME_ICON_CHUANG1_CLOSE: curtains.rollerClosed,
  CONTROL_CURTAIN_ICON_ON: icon('chevrons-left-right'), CONTROL_CURTAIN_ICON_OFF: icon('chevrons-right-left'), CONTROL_CURTAIN_ICON_STOP: icon('pause'),
  CONTROL_CURTAIN_ICON_UP: icon('chevrons-up'), CONTROL_CURTAIN_ICON_DOWN: icon('chevrons-down'), ICON_CLTZ: icon('pause'),
  CL_ICON_JD: slats.angle, CL_ICON_XZ1: slats.low, CL_ICON_XZ2: slats.high, CL_ALL_ICON: icon('layers'),

  // Panels, sensors and other devices
  MBKG2_ICON: wallPanel(2), MBKG3_ICON: wallPanel(1, 1, 1), MBKG4_ICON: wallPanel(2, 2), MBKG6_ICON: wallPanel(2, 2, 2), MBKG8_ICON: wallPanel(2, 2, 2, 2),
  MBKG4_YKQ_ICON: remotes.fourKeys, SHEBEI_ICON_YKQ6: remotes.sixKeys, SHEBEI_ICON_YKQ1: remotes.round, YKQ_ICON6: remoteFaces.tall, YKQ1_ICON: remoteFaces.round,
  CMP_ICON: devices.module, SHEBEI_ICON_CMP: devices.module, SHEBEI_ICON_KT: devices.climatePanel,
  DEVICE_CGQ_ICON: devices.motionSensor, GYQ_ICON_SB: devices.motionSensor,
  DSF_ICON_LAN_ONLINE: devices.gateway(true), DSF_ICON_LAN_OFFLINE: devices.gateway(false), DSF_ICON_HOMEKIT_ONLINE: devices.gateway(true), DSF_ICON_HOMEKIT_OFFLINE: devices.gateway(false),

  // Sensor settings
  CG_LMD_ICON: icon('gauge'), CG_CFJG_ICON: icon('timer'), CGQ_ZDXM_ICON: icon('moon'), CG_GZD_ICON: icon('sun-medium'), CG_TJDZ_ICON: icon('list-plus'),
  CG_SXSJD_ICON: icon('calendar-clock'), CG_TIME_ICON: icon('clock'), GXY_ICON_CZMS: icon('user-round-check'), GXY_ICON_WRMS: icon('user-round-x'),

  // Homes, account and links to others
  IE_ICON_HOME: icon('house'), IE_ICON_HOME_TOP: icon('house'), HOME_HOME_SCENE: quiet('door-closed'), HOME_HOME_SCENE_PRE: accent('door-open'),
  ME_ICON_USER: icon('circle-user-round'), ME_ICON_USER1: icon('user-round'), ME_ICON_ZDHCJ: icon('workflow'), ME_ICON_XN: icon('glasses'), ME_ICON_CONNECT: icon('link'),
  SET_ICON_ABOUT: icon('info'), SET_ICON_HELP: icon('circle-help'), SET_ICON_SET: icon('settings'), SET_ICON_SCENES: icon('layers'), SET_ICON_SIGNAL: icon('signal'), SCENE_ICON: icon('layers'),
  SCENE_ICON_JS1: quiet('radar'), SCENE_ICON_JS2: quiet('wifi-off'), SCENE_ICON_JS3: quiet('refresh-cw'),
  GENGXIN_ICON: icon('circle-arrow-up', 'warn'), SHENGJI_ICON1: accent('circle-arrow-up'), NETWORK_JINGGAO_ICON: icon('triangle-alert', 'warn'), ICON_WZSY: quiet('ban'),
  NAV_BT_ON: accent('bluetooth'), NAV_BT_OFF: quiet('bluetooth-off'), NAV_WIFI_ON: accent('wifi'), NAV_WIFI_OFF: quiet('wifi-off'),
  // Other makers' platforms show what they are for, not their marks.
  LJSB_ICON_TMJL: icon('speaker'), DSF_ICON_TMJL: icon('speaker'), LJSB_ICON_HOMEKIT: icon('house-wifi'), DSF_ICON_SIRI: icon('house-wifi'), LJSB_ICON_MI: icon('audio-lines'), DSF_ICON_MI: icon('audio-lines'),
  DSF_ICON_BAIDU: icon('mic'), DSF_ICON_HUAWEI: icon('smartphone-nfc'), DSF_ICON_PALDR: icon('lamp-ceiling'), DSF_ICON_HARLUNE: icon('music'), DSF_ICON_ZXXT: icon('network'),

  // Climate
  HOME_ICON_KT: icon('air-vent'), DSF_ICON_KT: icon('air-vent'), HOME_ICON_XF: icon('wind'), DSF_ICON_XF: icon('wind'), HOME_ICON_FH: icon('heater'), KT_ICON_FENGSU: icon('fan'), KT_ICON_MOSHI_RICHENG: icon('calendar-clock'),
  KT_ICON_MOSHI_LENG_NOR: quiet('snowflake'), KT_ICON_MOSHI_LENG_PRE: accent('snowflake'), KT_ICON_MOSHI_RE_NOR: quiet('sun'), KT_ICON_MOSHI_RE_PRE: icon('sun', 'warn'),
  KT_ICON_ON: toggle(true), KT_ICON_OFF: toggle(false),
  ...each(iconLists.KT_ICON_BUTTON, mode => icon(airModes[mode]!)), ...each(iconLists.KT_ICON_MOSHI, mode => icon(airModes[mode]!)), ...each(iconLists.KT_BUTTON, mode => modeBars[mode]!),

  // Rhythm
  JL_ICON_RC: icon('sunrise'), JL_ICON_RC_NORMAL: quiet('sunrise'), JL_ICON_RC_PRE: accent('sunrise'), JL_ICON_ZW: icon('sun'), JL_ICON_ZW_NORMAL: quiet('sun'), JL_ICON_ZW_PRE: accent('sun'),
  JL_ICON_RL: icon('sunset'), JL_ICON_RL_NORMAL: quiet('sunset'), JL_ICON_RL_PRE: accent('sunset'), JL_ICON_YM: icon('moon-star'), JL_ICON_YM_NORMAL: quiet('moon-star'), JL_ICON_YM_PRE: accent('moon-star'),
  JL_ICON_SM: icon('bed'), JL_ICON_SM_NORMAL: quiet('bed'), JL_ICON_SM_PRE: accent('bed'), JL_ICON_YANSHI: icon('timer'),

  // Scenes
  ...each(iconLists.EDIT_SCENE_ICON_NOR, scene => quiet(scenes[scene])), ...each(iconLists.EDIT_SCENE_ICON_PRE, scene => accent(scenes[scene])),
  ...each(iconLists.SCENE_SCENE_ICON, scene => accent(scenes[scene])), ...each(iconLists.HOME_SCENE_ICON_NOR, scene => icon(scenes[scene])),

  // Music lamp
  TD_ICON_CJ_NOR: quiet('layout-grid'), TD_ICON_CJ_PRE: accent('layout-grid'), TD_ICON_SP_NOR: quiet('sliders-horizontal'), TD_ICON_SP_PRE: accent('sliders-horizontal'),
  DD1_ICON_NOR: segment(0, false), DD1_ICON_PRE: segment(0, true), DD2_ICON_NOR: segment(1, false), DD2_ICON_PRE: segment(1, true),
  ...each(musicSceneIcons.TD_IMAGE, scene => musicScenes[scene]), ...each(musicSceneIcons.TD_IMAGE_NEW, scene => painting(ownMusicScenes[scene], ...ownMusicColours[scene])),
  ...each(musicSceneIcons.TD_IMAGE_NEW_NOR, scene => quiet(ownMusicScenes[scene])), ...each(musicSceneIcons.TD_IMAGE_NEW_PRE, scene => accent(ownMusicScenes[scene])),
};
