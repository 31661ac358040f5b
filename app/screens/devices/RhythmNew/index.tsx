import { useState } from 'react';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { ToggleRow, UNREAD } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { DayDial } from './DayDial';
import { nodeIcons, nodeNames } from './names';
import { NodeSheet } from './NodeSheet';
import { RhythmNew } from './RhythmNew';

const { t } = MessageCatalog;

/** Whether the home has a device that lamps can get the time from. */
const hasClock = () => AppGlobals.IS_SET_TIME_SWITCH || AppGlobals.HOMEKIT_IP !== '';

function SwitchRow({ page, isOn }: { page: RhythmNew; isOn?: boolean }) {
  const [dialog, setDialog] = useState<'turnOff' | 'noClock'>();
  const close = () => setDialog(undefined);
  const turn = (isTurnedOn: boolean) => {
    if (!isTurnedOn) return setDialog('turnOff');
    page.change({ isOn: true });
    if (!hasClock()) setDialog('noClock');
  };
  const turnOff = () => {
    close();
    page.change({ isOn: false });
  };
  return (
    <>
      <ToggleRow name={t('rhythm_tips4')} isOn={isOn} onChange={turn} />
      {dialog === 'turnOff' && (
        <Dialog message={t('rhythm_tips11')} onClose={close} closesOutside buttons={[{ name: t('modal_txt15'), onPress: close }, { name: t('modal_txt14'), kind: 'main', onPress: turnOff }]} />
      )}
      {dialog === 'noClock' && <Dialog message={t('rhythm_tips10')} onClose={close} closesOutside buttons={[{ name: t('close'), onPress: close }]} />}
    </>
  );
}

function RhythmNewView({ screen: page, state: { value, isSaved } }: ViewProps<RhythmNew>) {
  const isLeaving = useObservable(page.isLeaving);
  const [chosen, setChosen] = useState<number>();
  const names = nodeNames();
  const node = chosen === undefined ? undefined : value?.nodes[chosen];
  const stay = () => page.isLeaving.set(false);
  return (
    <SettingPage page={page} title={t('rhythm_model_setting')}>
      <Section><SwitchRow page={page} isOn={value?.isOn} /></Section>
      {value && <DayDial page={page} nodes={value.nodes} />}
      <Section title={t('current_configuration')}>
        {names.map((name, key) => {
          const known = value?.nodes[key];
          return (
            <ListRow
              key={name} title={name} icon={<Icon name={nodeIcons[key]} />} value={known?.time ?? UNREAD} disabled={!known} onPress={() => setChosen(key)}
              subtitle={known && `${t('temperature')} ${known.temp}%   ${t('level')} ${known.level}%`}
            />
          );
        })}
      </Section>
      {node && <NodeSheet page={page} node={node} name={names[node.key]} onClose={() => setChosen(undefined)} />}
      {isLeaving && <Dialog message={t('rhythm_tips6')} onClose={stay} onConfirm={() => page.leave()} closesOutside />}
      {isSaved && (
        <Dialog
          message={t('rhythm_tips7')} onClose={() => page.setState({ isSaved: false })} closesOutside
          buttons={[{ name: t('modal_txt15'), onPress: () => page.navigation.goBack() }, { name: t('next_step'), kind: 'main', onPress: () => page.giveToOthers() }]}
        />
      )}
    </SettingPage>
  );
}

export default screen(RhythmNew, RhythmNewView);
