/** The room that an element takes, with its margins. */
export function outerSize(element: HTMLElement): { width: number; height: number } {
  const style = getComputedStyle(element);
  const whole = (margin: string) => parseInt(margin, 10) || 0;
  return {
    width: element.offsetWidth + whole(style.marginLeft) + whole(style.marginRight),
    height: element.offsetHeight + whole(style.marginTop) + whole(style.marginBottom),
  };
}
