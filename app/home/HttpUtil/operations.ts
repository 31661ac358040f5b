export * from '../../cloud/HttpUtil/retrying';
export * from '../../cloud/HttpUtil/plain';
export * from '../../cloud/HttpUtil/gateway';
export * from '../../cloud/HttpUtil/home';
export * from '../gateway/gatewayBinding';
export * from '../../cloud/HttpUtil/catalogue';
