/** How long a finger must rest on a card to drag it in the direction that its list scrolls in. */
const HOLD_MS = 200;

/**
 * A value for `cdkDragStartDelay`, which the CDK reads when the pointer begins to move. A finger
 * drags at once, unless the list could scroll that way.
 *
 * @param mayDrag Asked late too: a long press opens the viewer after the CDK has seen the touch.
 */
export function dragStartDelay(list: HTMLElement, mayDrag: () => boolean) {
  let origin = { x: 0, y: 0 };
  let isSideways = false;
  const passive = { passive: true };
  list.addEventListener('pointerdown', ({ x, y }) => (origin = { x, y }), passive);
  list.addEventListener(
    'pointermove',
    ({ x, y }) => (isSideways = Math.abs(x - origin.x) > Math.abs(y - origin.y)),
    passive,
  );
  const scrollsThatWay = () =>
    /auto|scroll/.test(getComputedStyle(list)[isSideways ? 'overflowX' : 'overflowY']) &&
    (isSideways ? list.scrollWidth - list.clientWidth : list.scrollHeight - list.clientHeight) > 8;
  return {
    get mouse() {
      return mayDrag() ? 0 : Infinity;
    },
    get touch() {
      return !mayDrag() ? Infinity : scrollsThatWay() ? HOLD_MS : 0;
    },
  };
}
