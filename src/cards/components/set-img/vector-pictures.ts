import { Service } from '@angular/core';
import { readShapes } from './read-shapes';

/** Vector images to be put into the page and coloured there. Each is fetched once. */
@Service()
export class VectorPictures {
  private readonly pictures = new Map<string, Promise<Element>>();

  /** A copy of the image for the caller to keep. */
  async load(url: string): Promise<Node> {
    const picture = this.pictures.get(url) ?? this.download(url);
    this.pictures.set(url, picture);
    return (await picture).cloneNode(true);
  }

  private async download(url: string): Promise<Element> {
    let status: number | undefined;
    try {
      const response = await fetch(url);
      status = response.status;
      if (!response.ok) throw new Error(`A picture was answered with status ${status}.`);
      return readShapes(await response.text());
    } catch (error) {
      // An image that does not exist is not asked for again; any other failure may pass.
      if (status !== 404) this.pictures.delete(url);
      throw error;
    }
  }
}
