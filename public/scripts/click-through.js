// In a transparent desktop window, hands the mouse to the game beneath while it is over nothing
// of ours. The shell keeps forwarding its moves, which is how we learn that it has come back.
(() => {
  const messages = window.require?.('electron').ipcRenderer;
  if (!messages) return;
  let passing = false;

  window.addEventListener('mousemove', ({ target }) => {
    const overNothing = target === document.documentElement || target === document.body;
    if (overNothing === passing) return;
    passing = overNothing;
    messages.send('set-ignore-mouse-events', passing, { forward: true });
  });
})();
