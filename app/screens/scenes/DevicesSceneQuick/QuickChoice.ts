import type { MessageKey } from '../../../core/MessageCatalog';
import { GROUP, readPins, saveQuick } from '../../../home/lists/quickPins';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { nearFirst, rowsIn, type ChoiceRoom, type Kind } from '../../choice/rooms';
import { keyOf, type RoomOrGroup } from '../../choice/targets';

/** Chooses what the home tab shows for quick control: rooms, groups and devices, each separately. */
export class QuickChoice extends DeviceChoice<object> {
  override readonly title: MessageKey = 'devices_scene_quick_txt1';
  override readonly kinds: readonly Kind[] = ['light', 'curtain'];
  /** What the home tab showed when the page was opened; undefined until loaded. */
  private pinned?: ReadonlySet<string>;

  protected override async show(): Promise<void> {
    if (!this.pinned) {
      const keys = (await readPins())?.map(keyOf);
      if (!keys) return this.setState({ rooms: [] });
      if (!this.pinned) this.tick(keys);
      this.pinned ??= new Set(keys);
    }
    await super.show();
  }

  protected override arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    return nearFirst(rooms);
  }

  protected override keysUnder(room: ChoiceRoom): string[] {
    return [room.key];
  }

  protected override confirmed(): void {
    const rows = new Map(this.state.rooms!.flatMap(rowsIn).map(row => [row.key, row]));
    const changed = [...rows.values()].filter(row => this.isTicked(row) !== this.pinned!.has(row.key));
    const pinsOf = (isAdded: boolean) => changed.filter(row => this.isTicked(row) === isAdded).map(({ name, target }) => {
      const { controlId, index, isGroup, apperanceType } = target!;
      return { controlId, index, type: isGroup ? GROUP : apperanceType, name };
    });
    void saveQuick(pinsOf(true), pinsOf(false));
    this.navigation.goBack();
  }
}
