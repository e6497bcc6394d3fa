import { feature } from "../../base/feature";
import { CARAVAN_POSTS, knownPosts, postAt } from "../../data/caravan-posts";
import { AREA_DEFS, areaKeyAt, BASE_AREA } from "../../world/rules/areas";
import { postInArea } from "../../world/rules/world-graph";
import type { Game } from "../game";
import { knownAreas } from "../rules/known-areas";

/** Seconds between two looks at where the player stands. */
const LOOK_S = 0.5;

/** Posts and areas that the character has reached by himself. */
export const knownPlaceOps = feature({
  /** Seconds until the next look. */
  _vT: 0,

  /** Keys of the posts to which the caravans take him. */
  visits(): string[] {
    const { viagem } = this.state;
    const known = knownPosts(viagem);
    if (!Array.isArray(viagem) || viagem.length !== known.length) this.state.viagem = known;
    return this.state.viagem;
  },

  /** He has reached a post. Answers whether it is a new one. */
  travelVisit(post: string, quiet = false): boolean {
    const learned = learnPost(this, post, quiet);
    if (learned) this.save();
    return learned;
  },

  /** Keys of the areas in which he has stood; the valley is never listed. */
  mundiSeen(): string[] {
    const seen = knownAreas(this.state.mundi);
    this.state.mundi = seen;
    return seen;
  },

  /** He has entered an area. Answers whether it is a new one. */
  mundiVisit(area: string): boolean {
    const learned = learnArea(this, area);
    if (learned) this.save();
    return learned;
  },

  mundiTick(): void {
    if (!this.crossing) this.mundiVisit(areaKeyAt(this.pos.x));
  },

  /** Whether the world map shows what an area holds. To know its post is to know the area. */
  mundiKnown(area: string): boolean {
    return (
      area === BASE_AREA ||
      area === areaKeyAt(this.pos.x) ||
      this.mundiSeen().includes(area) ||
      this.visits().some((post) => postInArea(post, area, AREA_DEFS[area]?.name))
    );
  },

  /** Twice a second: a new post and its new area are one word and one save. */
  placesTick(dt: number): void {
    this._vT -= dt;
    if (this._vT > 0) return;
    this._vT = LOOK_S;
    const { x, z } = this.pos;
    const post = postAt(x, z);
    const newPost = post !== null && learnPost(this, post);
    const newArea = !this.crossing && learnArea(this, areaKeyAt(x));
    if (newPost || newArea) this.save();
  },
});

function learnPost(game: Game, key: string, quiet = false): boolean {
  const post = CARAVAN_POSTS[key];
  if (!post || game.state.ghost || game.visits().includes(key)) return false;
  game.state.viagem.push(key);
  if (!quiet)
    game.ui.log(`Caminho conhecido: ${post.name}. Os Mestres de Caravanas agora levam você até aqui.`, "#ffd27a");
  return true;
}

function learnArea(game: Game, key: string): boolean {
  if (!AREA_DEFS[key]) return false; // the valley is no entry either
  const seen = game.mundiSeen();
  if (seen.includes(key)) return false;
  seen.push(key);
  return true;
}
