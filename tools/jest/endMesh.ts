import { forgetMesh } from '../../app/core/lifetimes';

// Commands that a test sent would go on waiting for their answers, and jest with them.
afterAll(forgetMesh);
