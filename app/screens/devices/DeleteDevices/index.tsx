import { Dialog } from '../../../components/Dialog';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { ChoicePage } from '../../choice/ChoicePage';
import { DeleteDevices } from './DeleteDevices';

function Question({ page }: { page: DeleteDevices }) {
  const { chosenUnits: units } = page;
  const title = units.length === 1 ? units[0].name : `${page.heading} (${units.length})`;
  return <Dialog title={title} message={MessageCatalog.t('modal_txt1')} isWarning onClose={() => page.isAsking.set(false)} onConfirm={() => void page.delete()} />;
}

function View({ screen: page, state }: ViewProps<DeleteDevices>) {
  const isAsking = useObservable(page.isAsking);
  return (
    <>
      <ChoicePage screen={page} state={state} />
      {isAsking && <Question page={page} />}
    </>
  );
}

export default screen(DeleteDevices, View);
