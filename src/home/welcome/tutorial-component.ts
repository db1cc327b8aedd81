/*
 * Supplies the tutorial's template with its slides, a greeting and a saying, and reports the
 * user's wishes through two outputs. Whether the block is collapsed is decided outside: the class
 * only receives that state and never sets it. Which tour opens is likewise left to the listener.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDownOutline, logoBuffer, medal, trendingUp } from 'ionicons/icons';
import { AuthService } from '#core';
import { DebouncedClickDirective, NotificationBlockComponent } from '#ui';
import { Arrays } from '#util';
import { CarouselComponent } from '../carousel/carousel-component';
import { SAYINGS } from './sayings';

/**
 * The const assertion keeps each tour as a literal, and the type of explore is derived from these.
 * A further slide therefore widens that output's type, and its icon must be registered in the
 * constructor.
 */
const SLIDES = [
  {
    tour: 'decks',
    icon: 'logo-buffer',
    heading: 'Explore The Deck Builder',
    text: "Charts, synergies, & recommended cards. Playtest — See what's needed to complete your decks.",
  },
  {
    tour: 'collection',
    icon: 'trending-up',
    heading: 'Grow & Track Your Collection',
    text: 'Manage your cards and stay on top of price trends, using our tracking & inventory system.',
  },
  {
    tour: 'content',
    icon: 'medal',
    heading: 'Tools, Articles & Top-8 Decks',
    text: 'Use our Life Counter, check out the Meta, or get ideas for new brews. Feel the pulse of Magic.',
  },
] as const;

/** The block at the top of the home page: the three tours, or a greeting once it is collapsed. */
@Component({
  selector: 'app-tutorial',
  imports: [
    CarouselComponent,
    DebouncedClickDirective,
    IonButton,
    IonIcon,
    NotificationBlockComponent,
  ],
  templateUrl: './tutorial-component.html',
  styleUrl: './tutorial-component.css',
  host: { '[class.compact]': 'compact()' },
})
export class TutorialComponent {
  readonly collapsed = input(false, { transform: booleanAttribute });
  /** One slide at a time. */
  readonly compact = input(false, { transform: booleanAttribute });

  /**
   * Together with the collapsed input this allows a two-way binding, [(collapsed)].
   */
  readonly collapsedChange = output<boolean>();
  /** Names the tour that the user asked for. */
  readonly explore = output<(typeof SLIDES)[number]['tour']>();

  protected readonly auth = inject(AuthService);
  protected readonly slides = SLIDES;
  /**
   * Drawn once for each instance, so the saying does not change while the block is on the page.
   */
  protected readonly saying = Arrays.random(SAYINGS, 1)[0];
  /**
   * Only the first letter is raised: "alex" becomes "Alex". Without a user the greeting falls back
   * to "Friend", while an empty first name stays empty.
   */
  protected readonly firstName = computed(() => {
    const name = this.auth.user()?.getFirstName() ?? 'Friend';
    return name.charAt(0).toUpperCase() + name.slice(1);
  });

  constructor() {
    addIcons({ chevronDownOutline, logoBuffer, medal, trendingUp });
  }
}
