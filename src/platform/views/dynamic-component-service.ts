/*
 * Creates, inserts and removes components and templates, either in a container that the caller
 * names or in the one root container. The root variants fetch that container and then do the same
 * work as the general ones, so `setRootViewContainerRef` has to be called before them. The
 * renderer and the root element are merely kept here for others to fetch.
 */
import {
  type ComponentRef,
  type ElementRef,
  type EmbeddedViewRef,
  type Renderer2,
  Service,
  type TemplateRef,
  type Type,
  type ViewContainerRef,
  type ViewRef,
} from '@angular/core';

/** Puts tooltips and overlays at the root of the application, where nothing clips them. */
@Service()
export class DynamicComponentService {
  /**
   * The instance that was constructed last, for code that can't inject. Undefined until the
   * service is first created.
   */
  static instance?: DynamicComponentService;

  private renderer?: Renderer2;
  private rootElement?: ElementRef<HTMLElement>;
  private rootContainer?: ViewContainerRef;

  constructor() {
    DynamicComponentService.instance = this;
  }

  setRenderer(renderer: Renderer2): void {
    this.renderer = renderer;
  }

  getRenderer(): Renderer2 | undefined {
    return this.renderer;
  }

  setRootElement(element: ElementRef<HTMLElement>): void {
    this.rootElement = element;
  }

  getRootElement(): ElementRef<HTMLElement> | undefined {
    return this.rootElement;
  }

  setRootViewContainerRef(container: ViewContainerRef): void {
    this.rootContainer = container;
  }

  /**
   * Throws when nothing has been set, whereas the getters of the renderer and the root element
   * return undefined.
   */
  getRootViewContainerRef(): ViewContainerRef {
    if (this.rootContainer) return this.rootContainer;
    throw new Error(
      'Root ViewContainerRef was not initialized. This must be set in root component.',
    );
  }

  createDynamicComponent<T>(
    container: ViewContainerRef,
    type: Type<T>,
    { insert = false } = {},
  ): ComponentRef<T> {
    const component = container.createComponent(type);
    // `createComponent` has already attached the view at the end of the container. Inserting it
    // again moves that same view and makes no copy.
    if (insert) this.insertDynamicComponent(container, component);
    return component;
  }

  createRootComponent<T>(type: Type<T>, options?: { insert?: boolean }): ComponentRef<T> {
    return this.createDynamicComponent(this.getRootViewContainerRef(), type, options);
  }

  createRootViewRef<C>(template: TemplateRef<C>, context?: C): EmbeddedViewRef<C> {
    return this.getRootViewContainerRef().createEmbeddedView(template, context);
  }

  insertDynamicComponent(container: ViewContainerRef, component: ComponentRef<unknown>): void {
    container.insert(component.hostView);
  }

  insertRootComponent(component: ComponentRef<unknown>): void {
    this.insertDynamicComponent(this.getRootViewContainerRef(), component);
  }

  removeDynamicComponent(container: ViewContainerRef, component: ComponentRef<unknown>): void {
    removeView(container, component.hostView);
  }

  removeRootComponent(component: ComponentRef<unknown>): void {
    this.removeDynamicComponent(this.getRootViewContainerRef(), component);
  }

  removeRootViewRef(view: ViewRef): void {
    removeView(this.getRootViewContainerRef(), view);
  }
}

function removeView(container: ViewContainerRef, view: ViewRef): void {
  // The index is -1 for a view that isn't in this container, such as one removed before, and then
  // nothing happens. The check matters, as `remove` takes a position and not a view. Removing also
  // destroys the view, so it can't be inserted again.
  const index = container.indexOf(view);
  if (index >= 0) container.remove(index);
}
