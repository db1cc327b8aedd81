/*
 * Draws a header's toolbar over a blurred image, or over a logo as watermark when there is none.
 * The platform service derives the blurred address from the given one. The image element's load
 * and error events set two flags, which switch the CSS classes and, after a failure, bring up the
 * watermark.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
  ViewEncapsulation,
} from '@angular/core';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { LogoComponent } from '#shell/menu';
import { PlatformService } from '#core';

/** A tall page header over a blurred image. Its children stand in a toolbar. */
@Component({
  selector: 'qv-nav-header',
  imports: [IonToolbar, LogoComponent],
  template: `
    @if (blurredImage(); as url) {
      <div class="qv-nav-header__background" [class.qv-nav-header__background--loaded]="isLoaded()">
        <img
          alt=""
          class="qv-nav-header__background__image"
          [class.qv-nav-header__background__image--loaded]="isLoaded()"
          [src]="url"
          (load)="loadedBackgroundImage()"
          (error)="failedBackgroundImage()"
        />
      </div>
    }
    @if (hasNoBackground()) {
      <qv-logo
        class="qv-nav-header__watermark"
        aria-hidden="true"
        [size]="512"
        [showText]="false"
        [shadowEffect]="false"
      />
    }
    <ion-toolbar
      mode="md"
      class="qv-nav-header__toolbar"
      [class.qv-nav-header--no-background]="hasNoBackground()"
      [class.qv-nav-header--image-failed]="hasFailed()"
    >
      <ng-content />
    </ion-toolbar>
    <div class="qv-nav-header__subtitle"><ng-content select="[slot=subtitle]" /></div>
  `,
  styleUrl: './nav-header-component.css',
  // Unencapsulated, so that its styles reach the children that pages project into it.
  encapsulation: ViewEncapsulation.None,
  host: { class: 'qv-nav-header' },
})
export class NavHeaderComponent {
  readonly backgroundImage = input<string | false | null>();
  /** An image is on its way, so the watermark would only flash up. */
  readonly showBackgroundImage = input(false, { transform: booleanAttribute });

  private readonly platform = inject(PlatformService);

  protected readonly isLoaded = signal(false);
  protected readonly hasFailed = signal(false);

  /**
   * A missing or empty address passes through unchanged, and being false-like it keeps the
   * template from creating an image element.
   */
  protected readonly blurredImage = computed(() => {
    const url = this.backgroundImage();
    return url && this.platform.getImage(url, { blur: 10 });
  });

  /**
   * Remembers that there has been an image, so the watermark doesn't appear when the address is
   * withdrawn. Addresses of null, `a.png` and null again give false, true and true.
   */
  private readonly hadImage = linkedSignal<unknown, boolean>({
    source: this.backgroundImage,
    // `previous` is undefined on the first run, which counts as no image so far.
    computation: (url, previous) => !!url || !!previous?.value,
  });

  /**
   * With neither an image so far nor one announced, the watermark shows. An announced image holds
   * it back before its address is known. A failure overrides both, as there is then nothing else
   * to show.
   */
  protected readonly hasNoBackground = computed(
    () => !(this.hadImage() || this.showBackgroundImage()) || this.hasFailed(),
  );

  loadedBackgroundImage(): void {
    this.isLoaded.set(true);
  }

  failedBackgroundImage(): void {
    this.hasFailed.set(true);
  }
}
