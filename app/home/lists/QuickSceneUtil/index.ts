export * as QuickSceneUtil from './operations';
