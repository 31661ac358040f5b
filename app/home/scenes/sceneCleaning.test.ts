import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../core/AppGlobals';
import { readHome, writeHome } from '../../core/homeDocuments';
import type { SceneItem, SceneRecord } from '../../core/types/cloud';
import { isDevice, removeFromScenes } from './sceneCleaning';

test('a deleted lamp stays out of the phone\'s scenes, even if an older list arrives before the server has removed it', async () => {
  AppGlobals.UUID = 'lakeside';
  const items = ['A', 'B'].map(bdAddr => ({ destType: 'unit', bdAddr }) as SceneItem);
  const older = () => ({ scenes: [{ sceneId: 1, items }] as SceneRecord[] });
  writeHome('homeScene', older());
  jest.spyOn(HomeApiV5Table, 'sceneList').mockImplementation(async () => older());
  const update = jest.spyOn(HomeApiV5Table, 'sceneItemUpdate').mockImplementation(async () => {
    writeHome('homeScene', older());
    return {};
  });
  expect(await removeFromScenes('lakeside', isDevice('A'))).toBe(true);
  expect([update.mock.calls[0][1], readHome('homeScene')!.scenes[0].items]).toEqual([{ items: [items[1]] }, [items[1]]]);
});
