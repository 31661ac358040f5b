import { Button } from '../../../components/Button';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { GroupView } from '../GroupView';
import { EditGroup } from './EditGroup';

const View = ({ screen: page, state }: ViewProps<EditGroup>) => (
  <GroupView
    page={page}
    state={state}
    foot={page.isEditing && <Button title={MessageCatalog.t('add_home_txt1')} onPress={() => void page.done()} disabled={!state.sections} isBusy={state.isBusy} />}
    opener={page.isEditing ? undefined : item => (item.target.isLevel ? () => page.openMember(item) : undefined)}
  />
);

export default screen(EditGroup, View);
