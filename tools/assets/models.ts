/** The model files that the workshop makes, by the name one asks for. */
export interface ModelJob {
  /** The file of `blender/` that shapes it. */
  script: string;
  /** Files under `assets/`, each with the top-level pieces it holds. Null: all. */
  files: Readonly<Record<string, readonly string[] | null>>;
}

export const MODEL_JOBS: Readonly<Record<string, ModelJob>> = {
  rocks: {
    script: "props/rocks",
    files: {
      "models/rock_moss_set_01": ["rocha_alta", "rocha_media"],
      "models/rock_moss_set_02": ["rocha_larga"],
    },
  },
  cinzaterra_posto: { script: "kits/cinzaterra_posto", files: { "cinzaterra/cinzaterra_posto": null } },
};
