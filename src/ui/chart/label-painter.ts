/*
 * Works out where a label belongs on a bar or slice and paints it there, as straight text, as text
 * bent along the slice, or as an image. Settings choose the place, and whether a label without
 * room is left out. Outside labels that were given room are remembered, so the order of the calls
 * decides which of two colliding ones stays. The caller sets font and fill beforehand, and saves
 * and restores the context around each label.
 */
import type { ArcElement, BarElement, Point } from 'chart.js';
import type { LabelSettings } from './label-settings';

export type Label = string | HTMLImageElement;

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

type Spot = Record<keyof Point, number>;

const BORDER_RADIUS_SHARE = 0.75;

/**
 * Shared edges count: a box that ends at 40 touches one that begins at 40.
 */
const touch = (a: Box, b: Box) =>
  a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom;

/** Places and paints the labels of one drawing of a chart. */
export class LabelPainter {
  private readonly outsideBoxes: Box[] = [];

  constructor(
    private readonly ctx: CanvasRenderingContext2D,
    private readonly settings: LabelSettings,
  ) {}

  /**
   * A bar's tooltip position is its end. With one line of size 12 and a margin of 2 the shift is 6
   * + 2 = 8, so for an end at y = 100 the label's middle lies at 92 outside and at 108 otherwise.
   */
  onBar(bar: BarElement, label: Label): void {
    const { position, textMargin } = this.settings;
    const { x, y } = bar.tooltipPosition(true) as Spot;
    const shift = this.sizeOf(label).height / 2 + textMargin;
    this.paintStraight(label, { x, y: position === 'outside' ? y - shift : y + shift });
  }

  onSlice(slice: ArcElement, label: Label): void {
    if (this.settings.arc) {
      // Only text can be bent, so with `arc` an image is not painted.
      if (typeof label === 'string') this.paintBent(slice, label);
      return;
    }
    const spot = this.spotOn(slice, label);
    if (this.settings.overlap || this.claimRoom(slice, label, spot))
      this.paintStraight(label, spot);
  }

  private spotOn(slice: ArcElement, label: Label): Spot {
    const { position, textMargin } = this.settings;
    if (position === 'default') return slice.tooltipPosition(true) as Spot;

    const outside = position === 'outside';
    const angle = (slice.startAngle + slice.endAngle) / 2;
    const radius = outside
      ? slice.outerRadius + textMargin
      : slice.outerRadius * BORDER_RADIUS_SHARE;
    const across = Math.cos(angle) * radius;
    // Half the label's width keeps it off the ring. With an outer radius of 100, a margin of 2, a
    // width of 40 and an angle of 0, its middle lies 102 + 22 = 124 from the centre and its near
    // edge 104.
    const clearance = outside ? textMargin + this.sizeOf(label).width / 2 : 0;
    return {
      x: slice.x + across + (across < 0 ? -clearance : clearance),
      y: slice.y + Math.sin(angle) * radius,
    };
  }

  /** Whether the label fits into its slice or, outside, between the labels before it. */
  private claimRoom(slice: ArcElement, label: Label, { x, y }: Spot): boolean {
    const { width, height } = this.sizeOf(label);
    const box = {
      left: x - width / 2,
      right: x + width / 2,
      top: y - height / 2,
      bottom: y + height / 2,
    };
    // Inside, all four corners must lie in the slice; other labels don't matter.
    if (this.settings.position !== 'outside') {
      return [box.left, box.right].every(
        (side) => slice.inRange(side, box.top, false) && slice.inRange(side, box.bottom, false),
      );
    }
    // A label turned away is not recorded, so it takes no room from later ones.
    if (this.outsideBoxes.some((other) => touch(box, other))) return false;
    this.outsideBoxes.push(box);
    return true;
  }

  private paintStraight(label: Label, { x, y }: Spot): void {
    const { ctx, settings } = this;
    if (typeof label !== 'string') {
      ctx.drawImage(label, x - label.width / 2, y - label.height / 2, label.width, label.height);
      return;
    }
    if (settings.textShadow) {
      const { shadowOffsetX, shadowOffsetY, shadowColor, shadowBlur } = settings;
      Object.assign(ctx, { shadowOffsetX, shadowOffsetY, shadowColor, shadowBlur });
    }
    ctx.textAlign = 'center';
    ctx.textBaseline = 'top';
    // The lines are centred on y as a block: two of size 12 begin at y - 12 and at y.
    label.split('\n').forEach((line, row, { length }) => {
      ctx.fillText(line, x, y + settings.font.size * (row - length / 2));
    });
  }

  private paintBent(slice: ArcElement, label: string): void {
    const { ctx } = this;
    const { position, overlap, font, textMargin } = this.settings;
    const radius = {
      outside: slice.outerRadius + font.size + textMargin,
      border: slice.outerRadius * BORDER_RADIUS_SHARE,
      default: (slice.innerRadius + slice.outerRadius) / 2,
    }[position];
    // Width over radius is the angle the text takes up: 40 px at a radius of 100 need 0.4 radians.
    if (!overlap && this.sizeOf(label).width / radius > slice.endAngle - slice.startAngle) return;

    // The chart's angles begin at three o'clock, and upright text stands at twelve.
    const middle = (slice.startAngle + slice.endAngle) / 2 + Math.PI / 2;
    // Turning now happens about the slice's centre, so each character is drawn straight above it
    // at the radius.
    ctx.translate(slice.x, slice.y);
    ctx.textAlign = 'left';
    ctx.textBaseline = 'middle';
    label.split('\n').forEach((line, row, { length }) => {
      const centring = position === 'border' ? (length - 1) / 2 : 0;
      // Two lines of size 12 lie 12 px beyond the radius and on it; at the border they lie 6 px to
      // either side.
      const offset = (row - (length - 1) + centring) * font.size;
      ctx.save();
      // Starts half a line before the middle of the slice; each character then turns the canvas on
      // by its own width.
      ctx.rotate(middle - ctx.measureText(line).width / 2 / radius);
      for (const character of line) {
        ctx.fillText(character, 0, offset - radius);
        ctx.rotate(ctx.measureText(character).width / radius);
      }
      ctx.restore();
    });
  }

  /**
   * An image is returned as it is, with the width and height it was given. Text is as wide as its
   * widest line.
   */
  private sizeOf(label: Label): { width: number; height: number } {
    if (typeof label !== 'string') return label;
    const lines = label.split('\n');
    return {
      width: Math.max(...lines.map((line) => this.ctx.measureText(line).width)),
      height: lines.length * this.settings.font.size,
    };
  }
}
