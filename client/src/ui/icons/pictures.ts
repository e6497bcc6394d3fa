import { shipped } from "../../base/shipped";
import { table } from "../../base/table";
import { ICONS, type IconKey } from "./icon-set";

/**
 * The painted pictures of the HUD, each with the pictogram that stands in for it as long as the game has no such file.
 */

const PICTOGRAMS = table<IconKey>([
  ["assets/ui/hud/menu_inv.webp", "bag"],
  ["assets/ui/hud/menu_skills.webp", "scroll"],
  ["assets/ui/hud/menu_book.webp", "book"],
  ["assets/ui/hud/menu_pets.webp", "paw"],
  ["assets/ui/hud/menu_chat.webp", "chat"],
  ["assets/ui/hud/menu_settings.webp", "gear"],
  ["assets/ui/hud/hud_mundi.webp", "map"],
  ["assets/ui/hud/hud_dodge.webp", "dash"],
  ["assets/ui/hud/hud_target.webp", "target"],
  ["assets/icones/pocao_vida.webp", "potion"],
  ["assets/ui/hud/atk_espadas.webp", "sword"],
  ["assets/ui/hud/atk_macas.webp", "mace"],
  ["assets/ui/hud/atk_esgrima.webp", "dagger"],
  ["assets/ui/hud/atk_arquearia.webp", "bow"],
  ["assets/ui/hud/atk_magia.webp", "staff"],
  ["assets/icones/skill_luta.webp", "fist"],
  ["assets/icones/skill_ferraria.webp", "anvil"],
]);

/** Key word of an interact label to the picture of its button. */
export const VERB_PICTURES = table({
  Cortar: "assets/icones/skill_lenhador.webp",
  Minerar: "assets/icones/skill_mineracao.webp",
  Cavar: "assets/icones/skill_mineracao.webp",
  Pescar: "assets/icones/skill_pesca.webp",
  Forjar: "assets/icones/skill_ferraria.webp",
  Fundir: "assets/icones/skill_ferraria.webp",
  Alquimia: "assets/icones/skill_alquimia.webp",
  Carpintaria: "assets/icones/skill_carpintaria.webp",
  Costurar: "assets/icones/skill_alfaiataria.webp",
  Cozinhar: "assets/icones/skill_culinaria.webp",
  Inscrever: "assets/icones/pergaminho_branco.webp",
  Domar: "assets/ui/hud/menu_pets.webp",
  Montar: "assets/ui/hud/menu_pets.webp",
  Desmontar: "assets/ui/hud/menu_pets.webp",
  Saquear: "assets/ui/hud/menu_inv.webp",
  Baú: "assets/ui/hud/menu_inv.webp",
  Falar: "assets/ui/hud/menu_chat.webp",
});

/** Pictures of the title screen's ready-made characters. */
export const TEMPLATE_PICTURES = table({
  guerreiro: "assets/ui/hud/atk_espadas.webp",
  mago: "assets/ui/hud/atk_magia.webp",
  domador: "assets/ui/hud/menu_pets.webp",
  artesao: "assets/icones/skill_ferraria.webp",
  arqueiro: "assets/ui/hud/atk_arquearia.webp",
});

/** A picture of the HUD, or its pictogram while the picture is not part of the game. */
export function hudPicture(path: string | undefined, otherwise: IconKey = "star"): string {
  if (path !== undefined && shipped.has(path)) return `<img class="ico" src="${path}" alt="" draggable="false">`;
  return ICONS[(path !== undefined && PICTOGRAMS[path]) || otherwise];
}

/** The frames that the style sheet draws by itself until their pictures are shipped. */
const FRAMES = {
  "--moldura": "assets/ui/hud/moldura_redonda.webp",
  "--moldura-grande": "assets/ui/hud/moldura_redonda_grande.webp",
  "--moldura-slot": "assets/ui/hud/moldura_slot.webp",
};

const BACKGROUNDS = {
  "--fundo-leve": "assets/ui/tela_fundo_leve.webp",
  "--fundo": "assets/ui/tela_fundo.webp",
  "--fundo-retrato": "assets/ui/tela_fundo_retrato.webp",
};

function setPictureVariables(element: HTMLElement, pictures: Record<string, string>): void {
  for (const [name, path] of Object.entries(pictures)) {
    if (shipped.has(path)) element.style.setProperty(name, `url("${new URL(path, document.baseURI).href}")`);
  }
}

export const applyFrames = (root: HTMLElement): void => setPictureVariables(root, FRAMES);

/** Hands the painted backgrounds of the loading and title screens to the style sheet. */
export const applyBackgrounds = (): void => setPictureVariables(document.documentElement, BACKGROUNDS);
