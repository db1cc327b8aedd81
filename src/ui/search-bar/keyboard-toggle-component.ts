/*
 * Renders a button that is created in code, not by a template, and calls back when pressed. Its
 * styles park it far below the screen until an ancestor has the `keyboard--visible` class, which
 * lifts it 80px above the bottom edge.
 */
import { ApplicationRef, Component, createComponent, type Injector, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';

/** Floats above the on-screen keyboard; a long press switches the hardware-keyboard mode. */
@Component({
  selector: 'qv-keyboard-toggle',
  imports: [IonButton],
  template: `
    <ion-button
      class="hardware-keyboard-enable--button"
      color="secondary"
      size="large"
      (press)="pressed.emit()"
    >
      Toggle keyboard: ⌘+Shift+K
    </ion-button>
  `,
  styles: `
    :host {
      position: fixed;
      z-index: 1000;
      inset: auto 0 -8000px;
      text-align: center;
    }
    :host-context(.keyboard--visible) {
      bottom: 80px;
    }
  `,
  host: { class: 'hardware-keyboard-enable' },
})
export class KeyboardToggleComponent {
  readonly pressed = output();

  /** Puts one into the page and answers the function that removes it. */
  static show(injector: Injector, onPress: () => void): () => void {
    const application = injector.get(ApplicationRef);
    const button = createComponent(KeyboardToggleComponent, {
      environmentInjector: application.injector,
    });
    const element: HTMLElement = button.location.nativeElement;
    button.instance.pressed.subscribe(onPress);
    // The view has no parent template, so it takes part in change detection only once it is
    // attached here.
    application.attachView(button.hostView);
    (document.querySelector('ion-app') ?? document.body).append(element);
    // The caller has to keep this function and call it, as no parent view destroys the button.
    return () => {
      button.destroy();
      element.remove();
    };
  }
}
