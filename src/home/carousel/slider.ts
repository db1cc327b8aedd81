import EmblaCarousel, { type EmblaCarouselType } from 'embla-carousel';
import Autoplay, { type AutoplayType } from 'embla-carousel-autoplay';

/** Moves the slides of a carousel by touch and by time. Loaded only where slides have to move. */
export class Slider {
  private readonly autoplay: AutoplayType;
  private readonly embla: EmblaCarouselType;
  private isPlaying = false;

  constructor(viewport: HTMLElement, delay: number, onSelect: (index: number) => void) {
    // The carousel decides when to rest; the plugin adds only the pause in a hidden tab.
    this.autoplay = Autoplay({ delay, playOnInit: false, stopOnFocusIn: false });
    this.embla = EmblaCarousel(viewport, { align: 'start' }, [this.autoplay]);
    const report = () => onSelect(this.embla.selectedScrollSnap());
    this.embla.on('select', report).on('reInit', report);
    // A resize and a drag each stop the plugin.
    const resume = () => this.play(this.isPlaying);
    this.embla.on('reInit', resume).on('pointerUp', resume);
  }

  play(isPlaying: boolean): void {
    this.isPlaying = isPlaying;
    // Without a size there is one snap point, and the plugin has not set itself up.
    if (isPlaying && this.embla.scrollSnapList().length > 1) this.autoplay.play();
    else this.autoplay.stop();
  }

  show(index: number, { jump }: { jump: boolean }): void {
    this.embla.scrollTo(index, jump);
  }

  destroy(): void {
    this.embla.destroy();
  }
}
