// Jest lets a worker go by no longer listening to it, and complains half a second later if it is still there. On a
// busy machine it takes longer to clear away what its tests have left in memory.
process.on('removeListener', name => name === 'message' && process.connected && process.kill(process.pid, 'SIGKILL'));
