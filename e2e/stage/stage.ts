// The stage's page: a table, the three windows of the desktop build, and controls for the shell.
import type { Card } from '#cards/core/pure';
import { type LogStep, MadeUpLog, tablesOf } from '#desktop/core/testing';
import { LogPlayer } from './log-player';
import { TestShell } from './test-shell';

const byId = <E extends HTMLElement = HTMLInputElement>(id: string) =>
  document.getElementById(id) as E;
const frame = (name: string) => byId<HTMLIFrameElement>(name);

async function loadPool() {
  const reply = await fetch('/api/cards/?page=1&limit=1000', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ q: ['games=arena'] }),
  });
  const { docs } = (await reply.json()) as { docs: Card[] };
  // The filter drops a missing id and 0 alike, so `?? 0` below only satisfies the type.
  return docs
    .filter((card) => card.arena_id)
    .map((card) => ({
      arena_id: card.arena_id ?? 0,
      // Arena knows a card with two faces by its front.
      name: card.card_faces?.[0]?.name ?? card.name,
      isLand: !!card.card_faces?.[0]?.types?.includes('Land'),
      set: card.set_code?.toUpperCase(),
      number: card.collector_number,
    }));
}

const pool = await loadPool();
const ready = new Set<string>();
const shell = new TestShell(tablesOf(pool), onMessage);
const player = new LogPlayer((event) => shell.send('mtga-event-received', event));
const eventsOf = (steps: Iterable<LogStep>) => [...steps].map(({ event }) => event);

function loadLog(): void {
  const log = new MadeUpLog(pool, 3);
  const account = eventsOf(log.accountData());
  const played = eventsOf(byId('log').value === 'draft' ? log.draft() : log.match());
  // Only the account's events count as old. With 10 of them and 200 played, the 10 go out at once
  // between the read markers, and `advance` has 200 left to write.
  player.load([...account, ...played], account.length);
}

function restart(): void {
  // Deliveries are queued in order, so the windows hear of the restart before the events. The
  // player's position stays, so they get back what was written so far.
  shell.send('mtga-overlay-restarted');
  player.reread();
}

function onReady(name: string): void {
  if (name === 'mainwindow') shell.send('navigation', { path: '/cards' }, name);
  // Taken before the add, since the second name itself makes 2. The first name goes from 0 to 1
  // and starts nothing, the second from 1 to 2 and loads the log, and a message after that finds 2
  // and only rereads.
  const wasRunning = ready.size === 2;
  if (ready.add(name).size < 2) return;
  // A window that has reloaded knows nothing of the log.
  if (wasRunning) return player.reread();
  loadLog();
  player.setSpeed(Number(byId('speed').value));
  document.body.classList.add('running');
}

function onMessage(channel: string, payload: unknown, from: string): void {
  const { width = 0, height = 0 } = (payload ?? {}) as { width?: number; height?: number };
  const actions: Record<string, () => unknown> = {
    'mtga-overlay-ready': () => onReady(from),
    'mtga-restart-overlay': restart,
    'mtga-show-overlay': () => frame('overlay').classList.remove('hidden'),
    'mtga-hide-overlay': () => frame('overlay').classList.add('hidden'),
    'mtga-resize-overlay': () => Object.assign(frame('overlay'), { width, height }),
    'mtga-show-card-overlay': () => shell.send('card', payload, 'card'),
    'mtga-hide-card-overlay': () => shell.send('card', undefined, 'card'),
    'navigate-overlay-settings': () => byId('opacity').focus(),
    'app-quit': () => (byId('status').textContent = 'Quivane has asked to quit.'),
  };
  // Broadcasts between windows are heard here too, so a channel without an action is passed over.
  actions[channel]?.();
}

const CONTROLS: Record<string, (control: HTMLInputElement) => unknown> = {
  log: loadLog,
  speed: ({ value }) => player.setSpeed(Number(value)),
  // Changes only the stored value: the player's timer goes on writing events.
  pause: ({ checked }) => shell.stores.set('mtga.overlayPaused', checked),
  // While the box is checked, the windows are told to step by one event, and the log itself
  // doesn't move.
  next: () =>
    byId('pause').checked
      ? shell.send('mtga-overlay-next-event', { quantity: 1 })
      : player.advance(),
  restart,
  opacity: ({ value }) => shell.stores.set('mtga.overlayOpacity', Number(value)),
  zoom: ({ value }) => shell.stores.set('mtga.overlayZoom', Number(value)),
  demo: () => {
    frame('overlay').classList.remove('hidden');
    shell.send('mtga-show-overlay-demo', true);
  },
  light: ({ checked }) => document.body.classList.toggle('light', checked),
};
for (const [id, act] of Object.entries(CONTROLS)) {
  const control = byId(id);
  control.addEventListener(control.matches('button') ? 'click' : 'input', () => act(control));
}

/** What browser tests reach as `window.stage`. */
const stage = { shell, player, pool };
export type Stage = typeof stage;

// Comes before the frames load, as `onReady` reads it to start the player. With `?speed=0` no
// timer runs, and the log moves only through `advance`.
byId('speed').value = new URLSearchParams(location.search).get('speed') ?? '1';
shell.stores.set('app.maxBounds', { height: byId('table').clientHeight - 16 });
// Must precede the frames' addresses: the script in each looks for `testShell` on its parent as it
// starts, and without it connects to nothing.
Object.assign(window, { testShell: shell, stage });
frame('overlay').src = '/desktop/arena-overlay?embedded=true';
frame('card').src = '/desktop/arena-overlay-card?embedded=true';
frame('mainwindow').src = '/desktop/arena-overlay';
