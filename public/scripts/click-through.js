// In a transparent desktop window, hands the mouse to the game beneath unless it is over an element
// with the class "click-on". The shell keeps forwarding its moves, so we learn when it comes back.
(() => {
  const messages = window.require?.('electron').ipcRenderer;
  if (!messages) return;
  let passing = false;

  window.addEventListener('mousemove', ({ target }) => {
    const isTransparent = document.documentElement.classList.contains('transparency-enabled');
    const isOurs = !!target.closest?.('.click-on, .click-through')?.matches('.click-on');
    if ((isTransparent && !isOurs) === passing) return;
    passing = !passing;
    messages.send('set-ignore-mouse-events', passing, { forward: true });
  });
})();
