import { boundShape } from "../geometry/bounds";
import { mergeGeos } from "../geometry/merge";
import { cityLod } from "../perf-state";
import type { CityZoneMeshes } from "./types";

/** What came later belongs to a district from now on: it is hidden with it from afar, and shares its silhouettes. */
export function joinDistrict(district: CityZoneMeshes, late: CityZoneMeshes): void {
  district.near.push(...late.near);
  for (const proxy of late.proxies) {
    const known = district.proxies.find(({ material }) => material === proxy.material);
    const joined = known && mergeGeos([known.geometry, proxy.geometry]);
    if (!joined) {
      district.proxies.push(proxy);
      continue;
    }
    known.geometry.dispose();
    known.geometry = joined;
    boundShape(joined);
    cityLod.proxies.delete(proxy);
    proxy.removeFromParent();
    proxy.geometry.dispose();
  }
}
