import { booleanAttribute, Component, input } from '@angular/core';

/** The application's mark, its name, or both. Drawn, so that it is sharp at any size and theme. */
@Component({
  selector: 'qv-logo',
  template: `
    @if (showIcon()) {
      <span class="picture" [class.solid]="!transparent()">
        <svg role="img" aria-label="Quivane Logo" viewBox="0 0 17 23">
          <path
            fill-rule="evenodd"
            d="M2.5 0h12A2.5 2.5 0 0 1 17 2.5V23l-8.5-5.6L0 23V2.5A2.5 2.5 0 0 1 2.5 0Zm10.3 3.6C7.6 4 4.2 7.3 4.4 13.1l5.5-5.5-4 5.6c5-.2 7.5-4.2 6.9-9.6Z"
          />
        </svg>
      </span>
    }
    @if (showText()) {
      <span class="letters">Quivane<sup aria-hidden="true">TM</sup></span>
    }
  `,
  styleUrl: './logo-component.css',
  host: {
    '[class.cursor-pointer]': 'button()',
    '[class.shadow]': 'shadowEffect()',
    '[class.vertical]': '!showIconInline()',
    '[style.--qv-logo-font-size.px]': 'fontSize()',
    '[style.--size.px]': 'size()',
  },
})
export class LogoComponent {
  readonly button = input(false, { transform: booleanAttribute });
  readonly fontSize = input<number | null>(null);
  readonly shadowEffect = input(true, { transform: booleanAttribute });
  readonly showIcon = input(true, { transform: booleanAttribute });
  /** False puts the mark above the name. */
  readonly showIconInline = input(true, { transform: booleanAttribute });
  readonly showText = input(true, { transform: booleanAttribute });
  /** Makes no difference: the name always carries its trade mark sign. */
  readonly showTrademark = input(false, { transform: booleanAttribute });
  readonly size = input<number | null>(null);
  /** False sets the mark on a disc. */
  readonly transparent = input(true, { transform: booleanAttribute });
}
