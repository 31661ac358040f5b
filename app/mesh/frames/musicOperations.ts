/** Sub-operations of music controllers: read, write, answer. */

export const MUSIC_SCENE_GET = 99;
export const MUSIC_SCENE_SET = 100;
export const MUSIC_SCENE_RET = 101;
export const MUSIC_PLAY_STATUS_GET = 102;
export const MUSIC_PLAY_STATUS_SET = 103;
export const MUSIC_PLAY_STATUS_RET = 104;
export const MUSIC_VOLUME_GET = 105;
export const MUSIC_VOLUME_SET = 106;
export const MUSIC_VOLUME_RET = 107;
export const SCENE_INFO_V2_GET = 165;
export const SCENE_INFO_V2_SET = 166;
export const SCENE_INFO_V2_RET = 167;
