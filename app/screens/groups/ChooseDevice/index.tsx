import { useState } from 'react';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { TextField } from '../../../components/TextField';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { GroupView } from '../GroupView';
import { ChooseDevice } from './ChooseDevice';

function View({ screen: page, state }: ViewProps<ChooseDevice>) {
  const { t } = MessageCatalog;
  /** Kept after "Cancel". */
  const [name, setName] = useState('');
  const { sections = [], isNaming, isBusy } = state;
  const create = () => void page.create(name.trim());
  return (
    <GroupView
      page={page}
      state={state}
      foot={sections.some(({ items }) => items.length) && <Button title={t('modal_txt2')} onPress={() => void page.confirm()} />}
    >
      {isNaming && (
        <Dialog
          title={t('modal_txt7')}
          onClose={() => page.cancelNaming()}
          buttons={[
            { name: t('modal_txt3'), onPress: () => page.cancelNaming() },
            { name: t('modal_txt2'), onPress: create, kind: 'main', disabled: isBusy },
          ]}
        >
          <TextField name={t('modal_txt7')} value={name} onChangeText={setName} placeholder={t('modal_txt7')} onSubmit={create} autoFocus />
        </Dialog>
      )}
    </GroupView>
  );
}

export default screen(ChooseDevice, View);
