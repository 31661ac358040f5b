import { builtInCatalogue } from '../../app/core/catalogue';
import type { ProductInfo } from '../../app/core/types/cloud';
import { SwitchLayoutConst } from '../../app/mesh/devices/panelLayouts';
import { COMPANY, models } from './models';

/** Another product that differs from a known one in its number and a few attributes. */
function like(products: ProductInfo[], known: number, productId: number, attributes: ProductInfo['attributes'] = {}): ProductInfo {
  const product = products.find(candidate => candidate.productId === known && candidate.companyId === COMPANY)!;
  return { ...product, productId, attributes: { ...product.attributes, ...attributes } };
}

/** The server knows newer products than the catalogue that the app brings along. */
export function serverCatalogue(): ProductInfo[] {
  const products = builtInCatalogue();
  const {
    slatCurtain, slatShutter, screenPanel, touchPanel, musicController, trackController, relay, panel,
    fourChannels, fiveChannels, deskLamp, steppedDeskLamp, twoPartDeskLamp, glowingDeskLamp, ambientDeskLamp, kelvinLamp, nineWhitesLamp, fineKelvinLamp, wideColourLamp, oneLoopLamp,
    gateway, paldrixGateway, serialModule, colourLamp, musicLamp, airPanel, airGateway,
  } = models;
  const light = products.find(({ productId, companyId }) => productId === kelvinLamp.pid && companyId === COMPANY)!.attributes.light;
  return [
    ...products.filter(({ productId, companyId }) => productId !== screenPanel.pid || companyId !== COMPANY),
    like(products, screenPanel.pid, screenPanel.pid, { panel: { layout: SwitchLayoutConst.SWITCH_LAYOUT_WITH_SCREEN } }),
    like(products, slatCurtain.pid, slatShutter.pid, { curtainType: 'rollerShutterWithAngle' }),
    like(products, panel.pid, touchPanel.pid, { switches: 0, MCU: true, panel: { layout: SwitchLayoutConst.SWITCH_LAYOUT_QVR } }),
    like(products, gateway.pid, paldrixGateway.pid, { gatewayType: 'vantrelGW0' }),
    like(products, gateway.pid, serialModule.pid, { gatewayType: 'notGateway', switches: serialModule.buttons }),
    like(products, airPanel.pid, airGateway.pid),
    like(products, relay.pid, musicController.pid),
    like(products, fourChannels.pid, fiveChannels.pid),
    like(products, relay.pid, trackController.pid),
    { ...like(products, colourLamp.pid, musicLamp.pid), companyId: musicLamp.cid, functions: [2, 3, 5] },
    ...[steppedDeskLamp, twoPartDeskLamp, glowingDeskLamp, ambientDeskLamp].map(({ pid }) => like(products, deskLamp.pid, pid)),
    like(products, wideColourLamp.pid, oneLoopLamp.pid, { light: { ...light, autoColorTemperatureDemo: null, colorTemperatureMode: null, loops: ['RGB2'] } }),
    like(products, kelvinLamp.pid, nineWhitesLamp.pid, { light: { ...light, autoColorTemperatureDemo: null, colorTemperatureMode: [1800, 6500, 100] } }),
    like(products, kelvinLamp.pid, fineKelvinLamp.pid, { light: { ...light, autoColorTemperatureDemo: null, colorTemperatureMode: [1800, 12000, 50] } }),
  ];
}
