/*
 * Checks the document service on DOM nodes whose rectangles are faked, so that the expected
 * results follow from the chosen tops alone. Each case gets its service from the test bed and
 * reads the outcome from the nodes themselves or from the return value.
 */
import { TestBed } from '@angular/core/testing';
import { ElementVisibility, TourDocumentService } from './tour-document-service';

describe('TourDocumentService', () => {
  const element = (top = 0, className = '') => {
    const created = Object.assign(document.createElement('div'), { className });
    created.getBoundingClientRect = () => ({ top, left: 0, width: 10, height: 10 }) as DOMRect;
    return created;
  };

  afterEach(() => {
    // The service's constructor sets elementsFromPoint only where the document has none. Left in
    // place, it would tie later cases to this case's instance.
    Reflect.deleteProperty(document, 'elementsFromPoint');
    Reflect.deleteProperty(document, 'elementFromPoint');
    vi.restoreAllMocks();
  });

  it('scrolls the area inside a content element so that the target stands 150 px below its top', () => {
    const [content, inner, target] = [element(), element(60, 'inner-scroll'), element(900)];
    inner.style.overflowY = 'auto';
    inner.scrollTop = 500;
    // The target is no descendant of the inner area, so the search must climb to the content and
    // look into its shadow root.
    content.attachShadow({ mode: 'open' }).append(inner);
    content.append(target);
    document.body.append(content);

    TestBed.inject(TourDocumentService).scrollIntoView(target, true);
    content.remove();
    // That makes 1190.
    expect(inner.scrollTop).toBe(500 + 900 - 60 - 150);
  });

  it('tells outside, covered and visible apart, looking through the backdrop', () => {
    const [target, backdrop, cover] = [element(), element(0, 'tour-backdrop-top'), element()];
    const service = TestBed.inject(TourDocumentService);
    const under = (...stack: HTMLElement[]) => {
      // Stands in for hit testing: each element the service switches off uncovers the next, and
      // null ends its loop.
      document.elementFromPoint = () =>
        stack.find(({ style }) => style.pointerEvents !== 'none') ?? null;
      return service.isElementBeyondOthers(target, 'backdrop');
    };
    expect(under()).toBe(ElementVisibility.OUTSIDE);
    expect(under(backdrop, cover, target)).toBe(ElementVisibility.COVERED);
    expect(under(backdrop, target)).toBe(ElementVisibility.VISIBLE);
    expect(target.style.pointerEvents).toBe('');
  });

  it('measures the document again after a resize', () => {
    const height = vi.spyOn(document.body, 'scrollHeight', 'get').mockReturnValue(700);
    const service = TestBed.inject(TourDocumentService);
    expect(service.getDocumentHeight()).toBe(700);
    height.mockReturnValue(900);
    expect(service.getDocumentHeight()).toBe(700);
    window.dispatchEvent(new Event('resize'));
    expect(service.getDocumentHeight()).toBe(900);
  });
});
