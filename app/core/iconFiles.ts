/**
 * Pictures by name, each with the name of the file that replaces it in a downloaded theme. The app's own pictures are drawn
 * from code (`app/images`).
 */
export const iconFiles = {
  TAB_NOR1: 'home_icon_nor', TAB_NOR2: 'lamp_icon_nor', TAB_NOR3: 'chuang_icon_nor', TAB_NOR4: 'gyq_icon_nor',
  TAB_NOR5: 'me_icon_nor', TAB_NOR5_OTA: 'me_icon1_nor', TAB_PRE1: 'home_icon_pre', TAB_PRE2: 'lamp_icon_pre',
  TAB_PRE3: 'chuang_icon_pre', TAB_PRE4: 'gyq_icon_pre', TAB_PRE5: 'me_icon_pre', TAB_PRE5_OTA: 'me_icon1_pre',
  BG_IMAGE: 'bg_image', LAND_LOGO: 'land_logo', ARROW_ICON_LEFT: 'arrow_icon_left', ARROW_ICON_RIGHT: 'arrow_icon_right',
  ARROW_ICON_UP: 'arrow_icon_up', ARROW_ICON_DOWN: 'arrow_icon_down', SET_ICON_MORE: 'set_icon_more',
  CHOOSE_ICON_PRE: 'choose_icon_pre', CHOOSE_ICON_NOR: 'choose_icon_nor', DEVICE_CGQ_ICON: 'device_cgq_icon',
  DELETE_ICON: 'delete_icon', CG_LMD_ICON: 'cg_lmd_icon', CG_CFJG_ICON: 'cg_cfjg_icon', CGQ_ZDXM_ICON: 'cgq_zdxm_icon',
  DISPLAY_ICON: 'display_icon', SECRECY_ICON: 'secrecy_icon', ME_ICON_USER: 'me_icon_usericon', CG_GZD_ICON: 'cg_gzd_icon',
  CG_TJDZ_ICON: 'cg_tjdz_icon', CG_SXSJD_ICON: 'cg_sxsjd_icon', CG_ADD_ICON: 'cg_add_icon',
  LAMPGROUP_ICON_ON: 'lampgroup_icon_on', LAMPGROUP_ICON_OFF: 'lampgroup_icon_off', LAMP_ICON_RGB_PRE: 'lamp_icon_rgb_pre',
  LAMP_ICON_RGB_NOR: 'lamp_icon_rgb_nor', LAMP_ICON_OTC_PRE: 'lamp_icon_otc_pre', LAMP_ICON_OTC_NOR: 'lamp_icon_otc_nor',
  LAMP_ICON_BRIGHT_PRE: 'lamp_icon_bright__pre', LAMP_ICON_BRIGHT_NOR: 'lamp_icon_bright_nor',
  LAMP_ICON_ON_PRE: 'lamp_icon_on_pre', LAMP_ICON_ON_NOR: 'lamp_icon_on_nor', LAMP_ICON_OFF: 'lamp_icon_off',
  CONTROL_CURTAIN_ICON_BUTTON: 'control_curtain_icon_button', CONTROL_CURTAIN_ICON_UP: 'control_curtain_icon_up',
  CONTROL_CURTAIN_ICON_ON: 'control_curtain_icon_on', CONTROL_CURTAIN_ICON_DOWN: 'control_curtain_icon_down',
  CONTROL_CURTAIN_ICON_OFF: 'control_curtain_icon_off', CONTROL_CURTAIN_ICON_STOP: 'control_curtain_icon_stop',
  CONTROL_BRIGH_ICON_DARK: 'control_brigh_icon_dark', CONTROL_BRIGH_ICON_BRIGHT: 'control_brigh_icon_bright',
  CONTROL_BRIGH_ICON_BUTTON: 'control_brigh_icon_button', CONTROL_BRIGH_ICON_STRIP: 'control_brigh_icon_strip',
  CURTAIN1_ICON_CLOSE: 'curtain1_icon_close', CURTAIN1_ICON: 'curtain1_icon', CURTAIN_ICON_CLOSE: 'curtain_icon_close',
  CURTAIN_ICON: 'curtain_icon', LAMP_OFF_BRIGHTG: 'lamp_off_brightg', LAMP_ON_BRIGHTG: 'lamp_on_brightg',
  LAMP_OFF_RGB: 'lamp_off_rgb', LAMP_ON_RGB: 'lamp_on_rgb', LAMP_OFF_OTC: 'lamp_off_otc', LAMP_ON_OTC: 'lamp_on_otc',
  LAMP_OFF_BRIGHT: 'lamp_off_bright', LAMP_ON_BRIGHT: 'lamp_on_bright', LAMP_OFF: 'lamp_off', LAMP_ON: 'lamp_on',
  CONTROL_LAMP_ICON_RGB: 'control_lamp_icon_rgb', ADD_ICON: 'add_icon', ICON_BIANJI: 'icon_bianji', ICON_DELETE: 'icon_delete',
  ICON_QX_DELETE: 'icon_qx_delete', ICON_MOVE: 'icon_move', HOME_ICON_LOGO: 'home_icon_logo', IE_ICON_SELECT: 'ie_icon_Select',
  HOME_ADD_SCENE: 'home_add_scene', HOME_ICON_ADD: 'home_icon_add', DSF_ICON_ZXXT: 'dsf_icon_zxxt',
  HOME_ICON_KT: 'home_icon_kt', HOME_ICON_XF: 'home_icon_xf', HOME_ICON_FH: 'home_icon_fh',
  HOME_HOME_SCENE_PRE: 'home_home_scene_pre', HOME_HOME_SCENE: 'home_home_scene', HOME_ICON_CHUANG_PRE: 'home_icon_chuang_pre',
  HOME_ICON_CHUANG_CLOSE: 'home_icon_chuang_close', HOME_ICON_CHUANG1_PRE: 'home_icon_chuang1_pre',
  HOME_ICON_CHUANG1_CLOSE: 'home_icon_chuang1_close', LAMP_RGB_NOR: 'lamp_rgb_nor', LAMP_RGB_PRE: 'lamp_rgb_pre',
  LAMP_OTC_NOR: 'lamp_otc_nor', LAMP_OTC_PRE: 'lamp_otc_pre', LAMP_BRIGHT_NOR: 'lamp_bright__nor',
  LAMP_BRIGHT_PRE: 'lamp_bright_pre', LAMP_ON_NOR: 'lamp_on_nor', LAMP_ON_PRE: 'lamp_on_pre',
  IE_ICON_HOME_TOP: 'ie_icon_home_top', PAIXU_ICON: 'paixu_icon', PAIXU1_ICON: 'paixu1_icon',
  SET_ICON_SCENES: 'set_icon_scenes', CONTROL_RGB_ICON_BUTTON: 'control_rgb_icon_button',
  CONTROL_RGB_ICON_STRIP: 'control_rgb_icon_strip', CONTROL_OTC_ICON_SMALL: 'control_otc_icon_small',
  CONTROL_OTC_ICON_BUTTON: 'control_otc_icon_button', CONTROL_OTC_ICON_STRIP: 'control_otc_strip',
  CONTROL_OTC_ICON_IG: 'control_otc_icon_ig', CONTROL_LAMP_ICON_ALLON: 'control_lamp_icon_allon',
  CONTROL_LAMP_ICON_ALLOFF: 'control_lamp_icon_alloff', SCENE_ICON: 'scene_icon', ICON_NAME: 'icon_name',
  SCENE_ICON_JS1: 'scene_icon_js1', SCENE_ICON_JS2: 'scene_icon_js2', SCENE_ICON_JS3: 'scene_icon_js3',
  CONTROL_RGB_ICON: 'control_rgb_icon', HSL_ICON: 'hsl', CONTROL_OTC_ICON: 'control_otc_icon', RGB_CW_ICON: 'rgb&cw_icon',
  CG_TIME_ICON: 'cg_time_icon', DEVICESE_LAMP_ON_RGB: 'devicese_lamp_on_rgb', DEVICESE_LAMP_OFF_RGB: 'devicese_lamp_off_rgb',
  DEVICESE_LAMP_ON_OTC: 'devicese_lamp_on_otc', DEVICESE_LAMP_OFF_OCT: 'devicese_lamp_off_oct',
  DEVICESE_LAMP_ON_BRIGHT: 'devicese_lamp_on_bright', DEVICESE_LAMP_OFF_BRIGHT: 'devicese_lamp_off_bright',
  DEVICESE_LAMP_ON: 'devicese_lamp_on', DEVICESE_LAMP_OFF: 'devicese_lamp_off', MBKG8_ICON: 'mbkg8_icon',
  MBKG6_ICON: 'mbkg6_icon', MBKG4_ICON: 'mbkg4_icon', MBKG4_YKQ_ICON: 'shebei_icon_ykq', MBKG3_ICON: 'mbkg3_icon',
  MBKG2_ICON: 'mbkg2_icon', CMP_ICON: 'cmp_icon', SHEBEI_ICON_CMP: 'shebei_icon_cmp', CL_ALL_ICON: 'cl_all_icon',
  SWITCH_SHOW: 'switch_show', SWITCH_HIDDEN: 'switch_hidden', POWER_ICON: 'power_icon', GENGXIN_ICON: 'gengxin_icon',
  SHENGJI_ICON1: 'shengji_icon1', JIANTOU_ICON: 'jiantou_icon', NETWORK_JINGGAO_ICON: 'network_jinggao_icon',
  IE_ICON_HOME: 'ie_icon_home', ICON_DISPLAY: 'icon_display', ICON_SECRECY: 'icon_secrecy', SET_ICON_SIGNAL: 'set_icon_Signal',
  DSF_ICON_LAN_ONLINE: 'dsf_icon_lan_online', DSF_ICON_LAN_OFFLINE: 'dsf_icon_lan_offline',
  DSF_ICON_HOMEKIT_ONLINE: 'dsf_icon_homekite_online', DSF_ICON_HOMEKIT_OFFLINE: 'dsf_icon_homekite_offline',
  DSF_ICON_ADD: 'dsf_icon_add', DSF_ICON_SIRI: 'dsf_icon_siri', DSF_ICON_MI: 'dsf_icon_mi', DSF_ICON_BAIDU: 'dsf_icon_baidu',
  DSF_ICON_HUAWEI: 'dsf_icon_huawei', DSF_ICON_KT: 'dsf_icon_kt', SET_ICON_ABOUT: 'set_icon_about',
  SET_ICON_HELP: 'set_icon_help', SET_ICON_SET: 'set_icon_set', ME_ICON_USER1: 'me_icon_user1', ME_ICON_ZDHCJ: 'me_icon_zdhcj',
  ME_ICON_XN: 'me_icon_xn', LJSB_ICON_TMJL: 'ljsb_icon_tmjl', LJSB_ICON_HOMEKIT: 'ljsb_icon_homekit',
  LJSB_ICON_MI: 'ljsb_icon_mi', KT_ICON_MS_SELECT: 'kt_icon_ms_Select', KT_ICON_JT_UP: 'kt_icon_jt_up',
  KT_ICON_JT_DOWN: 'kt_icon_jt_down', KT_ICON_FENGSU: 'kt_icon_fengsu', KT_ICON_MOSHI_RICHENG: 'kt_icon_moshi_richeng',
  SCENE_ICON_SHEBEI_DOWN: 'scene_icon_shebei_down', SCENE_ICON_SHEBEI_UP: 'scene_icon_shebei_up', ICON_HELP: 'icon_help',
  ICON_CLTZ: 'icon_cltz', ICON_WZSY: 'icon_wzsy', ICON_XUANZE: 'icon_xuanze', SJGN_ICON_DK: 'sjgn_icon_dk',
  SJGN_ICON_GB: 'sjgn_icon_gb', SJGN_ICON_QH: 'sjgn_icon_qh', GXY_ICON_CZMS: 'gxy_icon_czms', GXY_ICON_WRMS: 'gxy_icon_wrms',
  GYQ_ICON_SB: 'gyq_icon_sb', ZHUTI_ICON_SCAN: 'zhuti_icon_scan', ME_ICON_CONNECT: 'me_icon_connect',
  ADD_ICON_BG: 'add_icon_bg', ADD_ICON_BG1: 'add_icon_bg1', ADD_ICON_SB: 'add_icon_sb', ADD_ICON_CLDJ: 'add_icon_cldj',
  ADD_ICON_CGQ: 'add_icon_cgq', ADD_ICON_PLTJ: 'add_icon_pltj', ADD_ICON_BZ: 'add_icon_bz', DSF_ICON_PALDR: 'dsf_icon_paldr',
  KT_ICON_MOSHI_LENG_PRE: 'kt_icon_moshi_leng_pre', KT_ICON_MOSHI_LENG_NOR: 'kt_icon_moshi_leng_nor',
  KT_ICON_MOSHI_RE_PRE: 'kt_icon_moshi_re_pre', KT_ICON_MOSHI_RE_NOR: 'kt_icon_moshi_re_nor', KT_ICON_OFF: 'kt_icon_off',
  KT_ICON_ON: 'kt_icon_on', KT_ICON_RC_ADD: 'kt_icon_rc_add', RC_ICON_POWER: 'rc_icon_power',
} as const;

/** Pictures by a number that the screen knows: a scene's `icon`, an air unit's `mode`. Empty where a number has none. */
export const iconLists = {
  KT_ICON_BUTTON: [
    'kt_icon_tf_button', 'kt_icon_re_button', 'kt_icon_leng_button', 'kt_icon_xf_button', '', '', '', 'kt_icon_cs_button',
    'kt_icon_button_off',
  ],
  KT_BUTTON: [
    'kt_button_tf', 'kt_button_re', 'kt_button_leng', 'kt_button_xf', '', '', '', 'kt_button_cs', 'kt_button_close',
  ],
  KT_ICON_MOSHI: [
    'kt_icon_moshi_feng', 'kt_icon_moshi_re', 'kt_icon_moshi_leng', 'kt_icon_moshi_xf', '', '', '', 'kt_icon_moshi_shi',
    'kt_icon_moshi_close',
  ],
  EDIT_SCENE_ICON_NOR: [
    'wxms_icon_nor', 'qcms_icon_nor', 'sleepms_icon_nor', 'hjms_icon_nor', 'off_icon_nor', 'dyms_icon_nor', 'read_icon_nor',
    'mcms_icon_nor', 'chams_icon_nor', 'babyms_icon_nor', 'ylms_icon_nor', 'mrms_icon_nor',
  ],
  EDIT_SCENE_ICON_PRE: [
    'wxms_icon_pre', 'qcms_icon_pre', 'sleepms_icon_pre', 'hjms_icon_pre', 'off_icon_pre', 'dyms_icon_pre', 'read_icon_pre',
    'mcms_icon_pre', 'chams_icon_pre', 'babyms_icon_pre', 'ylms_icon_pre', 'mrms_icon_pre',
  ],
  SCENE_SCENE_ICON: [
    'scene_icon_wx', 'scene_icon_qc', 'scene_icon_sleep', 'scene_icon_hj', 'scene_icon_off', 'scene_icon_dy', 'scene_icon_read',
    'scene_icon_menci', 'scene_icon_cha', 'scene_icon_baby', 'scene_icon_music', 'scene_icon_default', 'scene_icon_allon',
    'scene_icon_alloff',
  ],
  HOME_SCENE_ICON_NOR: [
    'home_wx_scene_nor', 'home_qc_scene_nor', 'home_sleep_scene_nor', 'home_hj_scene_nor', 'home_off_scene_nor',
    'home_dy_scene_nor', 'home_read_scene_nor', 'home_menci_scene_nor', 'home_cha_scene_nor', 'home_baby_scene_nor',
    'home_music_scene_nor', 'home_default_scene_nor', 'home_allon_scene_nor', 'home_alloff_scene_nor',
  ],
} as const;

/** The second table: rhythm, curtain angle, music lamp, remote panels, navigation. */
export const ExtraIcons = {
  JL_STRIP_LD: 'jl_strip_ld', JL_STRIP_SW: 'jl_strip_sw', JL_ICON_RC: 'jl_icon_rc', JL_ICON_ZW: 'jl_icon_zw',
  JL_ICON_RL: 'jl_icon_rl', JL_ICON_YM: 'jl_icon_ym', JL_ICON_SM: 'jl_icon_sm', JL_ICON_RC_NORMAL: 'jl_icon_rc_normal',
  JL_ICON_RC_PRE: 'jl_icon_rc_pre', JL_ICON_ZW_NORMAL: 'jl_icon_zw_normal', JL_ICON_ZW_PRE: 'jl_icon_zw_pre',
  JL_ICON_RL_NORMAL: 'jl_icon_rl_normal', JL_ICON_RL_PRE: 'jl_icon_rl_pre', JL_ICON_YM_NORMAL: 'jl_icon_ym_normal',
  JL_ICON_YM_PRE: 'jl_icon_ym_pre', JL_ICON_SM_NORMAL: 'jl_icon_sm_normal', JL_ICON_SM_PRE: 'jl_icon_sm_pre',
  JL_ICON_YANSHI: 'jl_icon_yanshi', LIGHT_ICON_CZ: 'light_icon_cz', CARD_SHEBEI: 'card_shebei', LAMP_ON_JIELV: 'lamp_on_jielv',
  LAMP_OFF_JIELV: 'lamp_off_jielv', LAMP_ON_JIELV_G: 'lamp_on_jielv_g', LAMP_OFF_JIELV_G: 'lamp_off_jielv_g',
  LAMP_OFFLINE: 'lamp_offline', SHEBEI_ICON_KT: 'shebei_icon_kt', KTLB_ICON_LEFT: 'ktlb_icon_left',
  KTLB_ICON_RIGHT: 'ktlb_icon_right', CONTROL_OTC_ICON_LEFT: 'control_otc_icon_left',
  CONTROL_OTC_ICON_RIGHT: 'control_otc_icon_right', CONTROL_OTC_ICON_DOWN: 'control_otc_icon_down',
  CONTROL_OTC_ICON_UP: 'control_otc_icon_up', CL_ICON_JD: 'cl_icon_jd', CL_ICON_XZ1: 'cl_icon_xz1', CL_ICON_XZ2: 'cl_icon_xz2',
  TD_ICON_CJ_NOR: 'td_icon_cj_nor', TD_ICON_CJ_PRE: 'td_icon_cj_pre', TD_ICON_SP_NOR: 'td_icon_sp_nor',
  TD_ICON_SP_PRE: 'td_icon_sp_pre', ICON_CHANGJING_ADD: 'icon_changjing_add', DD1_ICON_NOR: 'dd1_icon_nor',
  DD1_ICON_PRE: 'dd1_icon_pre', DD2_ICON_NOR: 'dd2_icon_nor', DD2_ICON_PRE: 'dd2_icon_pre', YKQ_ICON6: 'ykq_icon6',
  YKQ1_ICON: 'ykq1_icon', SHEBEI_ICON_YKQ6: 'shebei_icon_ykq6', SHEBEI_ICON_YKQ1: 'shebei_icon_ykq1',
  ICON_DANXUAN: 'icon_danxuan', ICON_PRE: 'icon_pre', NAV_BT_ON: 'nav_bt_on', NAV_BT_OFF: 'nav_bt_off',
  NAV_WIFI_ON: 'nav_wifi_on', NAV_WIFI_OFF: 'nav_wifi_off', LAMP_ICON_DELETE: 'lamp_icon_delete',
  DSF_ICON_HARLUNE: 'dsf_icon_harlune', DSF_ICON_TMJL: 'dsf_icon_tmjl', DSF_ICON_XF: 'dsf_icon_xf', NOT_EDIT: 'not_edit', ICO_CLONE: 'ico-clone',
} as const;

/** Scene pictures of the music lamp by a scene's icon number. */
export const musicSceneIcons = {
  TD_IMAGE: ['td_image_cjyd', 'td_image_yjjg', 'td_image_gh', 'td_image_bkwl', 'td_image_yhsx', 'td_image_zm', 'td_image_cc'],
  TD_IMAGE_NEW: ['td_image_new1', 'td_image_new2', 'td_image_new3', 'td_image_new4', 'td_image_new5', 'td_image_new6'],
  TD_IMAGE_NEW_NOR: ['td_image_new1_nor', 'td_image_new2_nor', 'td_image_new3_nor', 'td_image_new4_nor', 'td_image_new5_nor', 'td_image_new6_nor'],
  TD_IMAGE_NEW_PRE: ['td_image_new1_pre', 'td_image_new2_pre', 'td_image_new3_pre', 'td_image_new4_pre', 'td_image_new5_pre', 'td_image_new6_pre'],
} as const;

type Lists = typeof iconLists & typeof musicSceneIcons;

/** A table's name, or a picture out of one of the lists. */
export type PictureName = keyof typeof iconFiles | keyof typeof ExtraIcons | Exclude<Lists[keyof Lists][number], ''>;
