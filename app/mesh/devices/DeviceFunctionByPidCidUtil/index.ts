export * as DeviceFunctionByPidCidUtil from './operations';
