import { forgetMesh } from '../../app/core/lifetimes';

// Otherwise, commands that a test has sent would still wait for their answers, and Jest with them.
afterAll(forgetMesh);
