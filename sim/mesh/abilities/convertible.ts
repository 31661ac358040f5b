import { builtInCatalogue } from '../../../app/core/catalogue';
import { driverProduct } from '../../../app/mesh/frames/lamps';
import { keeps } from './settings';

/** A device that can run as another product. */
export const convertible = keeps('product', driverProduct, ({ state: { pid } }) => ({ pid }), ({ state }, { pid }) => {
  state.pid = pid;
  // A panel can have more keys as another product.
  const product = builtInCatalogue().find(({ productId, companyId }) => productId === pid && companyId === state.cid);
  state.buttonCount = product?.attributes.switches || state.buttonCount;
});
