import { AppGlobals } from '../../core/AppGlobals';
import type { RhythmCreateReqImpl, RhythmListReqParamsImpl, RhythmUpdateReqImpl } from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

/** The points of the daylight rhythms; a rhythm has six, known by the server's uid. */
export const RhythmService = {
  createRhythm(point: RhythmCreateReqImpl) {
    return HomeApiV5Table.rhythmCreate({ homeUid: AppGlobals.UUID }, point);
  },

  updateRhythm(uid: string, changes: RhythmUpdateReqImpl) {
    return HomeApiV5Table.rhythmUpdate({ uid }, changes);
  },

  getRhythmList(query: RhythmListReqParamsImpl) {
    return HomeApiV5Table.rhythmList({ homeUid: AppGlobals.UUID }, query);
  },

  deleteRhythm(uid: string) {
    return HomeApiV5Table.rhythmDelete({ uid });
  },
};
