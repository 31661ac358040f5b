const steps = [];

// Jest lets a worker go by no longer listening to it, and complains half a second later if it is still there. On a
// busy machine it takes longer to clear away what its tests have left in memory.
process.on('removeListener', async name => {
  if (name !== 'message' || !process.connected) return;
  await Promise.allSettled(steps.map(step => step()));
  process.kill(process.pid, 'SIGKILL');
});

/** For what would be left behind. */
module.exports = step => void steps.push(step);
