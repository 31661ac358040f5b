// Jest ends a worker by no longer listening to it, and complains if the process still exists half a second later. On a
// busy machine, freeing the memory of its tests takes longer, so the worker kills itself.
process.on('removeListener', name => name === 'message' && process.connected && process.kill(process.pid, 'SIGKILL'));
