import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { Chips } from '../colour/Chips';
import type { Lamp } from '../colour/Lamp';
import type { Loop, Programs } from './Programs';

const { t } = MessageCatalog;
const loopNames: Record<Loop, () => string> = { rgb: () => 'RGB', both: () => t('rgb_temperature'), white: () => t('temperature') };

/** The programmes that run inside the lamp. */
export function ProgramRows({ programs, lamp }: { programs: Programs; lamp: Lamp }) {
  const running = useObservable(programs.running);
  // Renders again once the product is known, as it decides which programmes there are.
  useObservable(lamp.kind);
  const { offer } = programs;
  switch (offer?.what) {
    case 'themes':
      return (
        <Section title={t('theme_mode')}>
          {offer.themes.map(({ id, name }) => (
            <ListRow key={id} title={t(name)} icon={<Icon name="RGB_CW_ICON" size={20} />} isSingle checked={id === running} onPress={() => programs.lightMode(id)} />
          ))}
        </Section>
      );
    case 'rgb2':
      return <Section><Chips chips={[{ name: 'RGB', onPress: () => programs.startRgb2() }]} /></Section>;
    case 'loops':
      return <Section><Chips chips={offer.loops.map(loop => ({ name: loopNames[loop](), onPress: () => programs.startLoop(loop) }))} /></Section>;
    case 'scenes':
      return (
        <Section>
          <Chips chips={([1, 2, 3, 4, 5, 6, 7, 8, 9] as const).map(scene => ({ name: t(`korrant_scene${scene}` satisfies MessageKey), onPress: () => programs.showKorrantScene(scene) }))} />
        </Section>
      );
    default:
      return null;
  }
}
