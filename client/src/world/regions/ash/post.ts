/** The fortified post of the heath: the first warm place beyond the pass. */
import { placeClone } from "../../areas/kits";
import { fenceRing, postAnvil, postCampfire, postForge, postShrine } from "../../post-pieces";
import { supplies, tent, watchtower } from "../../post-shelters";
import { ASH, ASH_LAYOUT } from "../../terrain/regions/ash";
import type { Site } from "../site";

/**
 * `region.post` makes the site that all the pieces below share; only the portals and the entry in
 * `world.posts` are added here directly.
 */
export function buildAshPost(region: Site): void {
  const { post } = ASH_LAYOUT;
  const site = region.post(post, "post");
  const { x, y, z, copies, world } = site;

  fenceRing(site, post.r, { model: "palicada", sink: 0.1 });
  const portal = site.kit?.["palicada_portal"];
  // One portal west and one east, on the fence's radius, where the heath's ways meet the post.
  // Without the kit's model there are none.
  if (portal) for (const side of [-post.r, post.r]) copies.push(placeClone(portal, x + side, y - 0.05, z, Math.PI / 2));
  watchtower(site, 12, -12);
  tent(site, -8, 9);
  supplies(site, -11.2, 5.6);
  supplies(site, 12, -12);
  postForge(site);
  postAnvil(site);
  postCampfire(site);
  postShrine(site);
  // Reaches 2 metres beyond the fence.
  world.posts?.push({ region: ASH.key, x, y, z, r: post.r + 2 });
}
