// Runs before the application in each of the stage's windows, and connects it to the test shell.
import type { TestShell } from './test-shell';

const shell = (window.parent as { testShell?: TestShell }).testShell;
if (shell) {
  const ipcRenderer = shell.connect(window.name);
  Object.assign(window, { require: () => ({ ipcRenderer }) });
}
// The offline worker would answer the stage's own URL with the application.
Reflect.deleteProperty(Navigator.prototype, 'serviceWorker');
