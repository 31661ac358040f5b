import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { ColourWheel } from '../../../components/ColourWheel';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { Icon, type IconName } from '../../../components/Icon';
import { look, panel, theme } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ToggleRow } from '../../../components/SettingRows';
import { SlideRow } from '../../../components/SlideRow';
import { Touchable } from '../../../components/Touchable';
import { WaitingRows } from '../../../components/WaitingRows';
import { musicSceneIcons } from '../../../core/iconFiles';
import { Inert } from '../../../core/Inert';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { EditIngScene } from './EditIngScene';
import type { Segments } from './Segments';

const { t } = MessageCatalog;
const DRAGGING = 0;
const RELEASED = 1;

function EditIngSceneView({ screen: page, state }: ViewProps<EditIngScene>) {
  const { name, icon, isAtLight, isSaving, isLeaving } = state;
  const { lights } = useObservable(page.segments.state);
  const turn = () => page.setState({ isAtLight: !isAtLight });
  return (
    <Page
      scrolls title={t(page.isNew ? 'add_scene' : 'edit_scene')}
      right={<NavButton name={t(isAtLight ? 'scene_icon' : 'color_adjust')} icon={isAtLight ? 'TD_ICON_CJ_PRE' : 'TD_ICON_SP_PRE'} onPress={turn} />}
      foot={isAtLight
        ? <Button title={t('save')} isBusy={isSaving} disabled={!lights.every(Boolean)} onPress={() => void page.save()} />
        : <Button title={t('next_step')} onPress={turn} />}
    >
      <Inert when={isSaving}>
        {isAtLight ? <Light segments={page.segments} /> : (
          <>
            <Section><FieldRow name={t('button_setting11')} placeholder={t('edit_name')} value={name} onChangeText={typed => page.setState({ name: typed })} /></Section>
            <Section title={t('scene_icon')}>
              <Pictures
                name={t('scene_icon')} chosen={[icon]} onChoose={chosen => page.setState({ icon: chosen })}
                pictures={musicSceneIcons.TD_IMAGE_NEW_NOR.map((nor, index) => [nor, musicSceneIcons.TD_IMAGE_NEW_PRE[index]])}
              />
            </Section>
          </>
        )}
      </Inert>
      {isLeaving && <Dialog message={t('rhythm_tips6')} onClose={() => page.setState({ isLeaving: false })} onConfirm={() => page.leave()} />}
    </Page>
  );
}

function Light({ segments }: { segments: Segments }) {
  const { chosen, areBoth } = useObservable(segments.state);
  const { light } = segments;
  return (
    <>
      <Section title={t('welmora_tips8')}>
        <Pictures
          name={t('welmora_tips8')} chosen={areBoth ? [0, 1] : [chosen]} onChoose={unit => segments.show({ chosen: unit })}
          pictures={[['DD1_ICON_NOR', 'DD1_ICON_PRE'], ['DD2_ICON_NOR', 'DD2_ICON_PRE']]}
        />
        <ToggleRow name={t('select_all')} isOn={areBoth} onChange={isOn => segments.show({ areBoth: isOn })} />
      </Section>
      {!light && <WaitingRows />}
      {light && (
        <Section>
          <ColourWheel name={t('color_adjust')} {...light} onChange={colour => segments.setColour(colour, DRAGGING)} onRelease={colour => segments.setColour(colour, RELEASED)} />
          <SlideRow
            name={t('brightness_adjust')} unit="%" min={0} max={100} value={light.level}
            onMove={level => segments.setLevel(level, DRAGGING)} onRelease={level => segments.setLevel(level, RELEASED)}
            onStep={level => segments.setLevel(level, RELEASED, false)}
          />
        </Section>
      )}
    </>
  );
}

interface PicturesProps {
  name: string;
  /** The icon of each choice, normal and selected. */
  pictures: readonly (readonly [IconName, IconName])[];
  chosen: readonly number[];
  onChoose: (index: number) => void;
}

const Pictures = ({ name, pictures, chosen, onChoose }: PicturesProps) => (
  <View role="radiogroup" aria-label={name} style={styles.pictures}>
    {pictures.map(([nor, pre], index) => {
      const isChosen = chosen.includes(index);
      return (
        <View key={nor} style={pictures.length > 2 ? styles.third : styles.half}>
          <Touchable
            role="radio" name={`${name} ${index + 1}`} checked={isChosen} onPress={() => onChoose(index)}
            style={[styles.picture, panel(), isChosen && { borderColor: theme().text.prompt }]}
          >
            <Icon name={isChosen ? pre : nor} size={34} />
          </Touchable>
        </View>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  pictures: { flexDirection: 'row', flexWrap: 'wrap', padding: look.gap / 2 },
  third: { width: '33.33%', padding: look.gap / 2 },
  half: { width: '50%', padding: look.gap / 2 },
  picture: { height: 72, borderRadius: look.radius, alignItems: 'center', justifyContent: 'center' },
});

export default screen(EditIngScene, EditIngSceneView);
