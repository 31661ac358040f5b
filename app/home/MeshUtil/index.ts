export * as MeshUtil from './operations';
