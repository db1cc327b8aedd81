/*
 * Offers the star rating as a list for a component's `imports`.
 */
import { StarRatingComponent } from './star-rating-component';

export const StarRatingModule = [StarRatingComponent] as const;
