/** The fortified post of the heath: the first warm place beyond the pass. */
import { placeClone } from "../../areas/kits";
import { fenceRing, type PostSite, postAnvil, postCampfire, postForge, postShrine } from "../../post-pieces";
import { supplies, tent, watchtower } from "../../post-shelters";
import { ASH, ASH_LAYOUT, ashHeight } from "../../terrain/regions/ash";
import type { Site } from "../site";

export function buildAshPost({ world, grp, batcher, copies, kits }: Site): void {
  const { post } = ASH_LAYOUT;
  const [x, z, y] = [ASH.cx + post.x, ASH.cz + post.z, ashHeight(post.x, post.z)];
  const heightAt = (px: number, pz: number): number => ashHeight(px - ASH.cx, pz - ASH.cz);
  const site: PostSite = { x, y, z, world, group: grp, batcher, copies, kit: kits["post"] ?? null, heightAt };

  fenceRing(site, post.r, { model: "palicada", segments: 40, sink: 0.1 });
  const portal = site.kit?.["palicada_portal"];
  if (portal) for (const side of [-post.r, post.r]) copies.push(placeClone(portal, x + side, y - 0.05, z, Math.PI / 2));
  watchtower(site, 12, -12);
  tent(site, -8, 9);
  supplies(site, -11.2, 5.6);
  supplies(site, 12, -12);
  postForge(site);
  postAnvil(site);
  postCampfire(site);
  postShrine(site);
  world.posts?.push({ region: ASH.key, x, y, z, r: post.r + 2 });
}
