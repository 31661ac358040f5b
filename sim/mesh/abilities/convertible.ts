import { driverProduct } from '../../../app/mesh/frames/lamps';
import { keeps } from './settings';

/** A device that can run as another product. */
export const convertible = keeps('product', driverProduct, ({ state: { pid } }) => ({ pid }), (device, { pid }) => {
  device.state.pid = pid;
});
