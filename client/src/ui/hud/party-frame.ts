import { clamp01 } from "../../base/numbers";
import { escapeHtml } from "../../base/text";
import type { Game } from "../../game/types";
import { PARTY_MOST } from "../../net/rules/refusals";
import type { RemotePlayer } from "../../net/types";
import { byId, makeEl, query } from "../dom";
import { leavePlace } from "../input/gone-places";
import { data } from "../markup";
import { hudFeature } from "./feature";
import type { Hud } from "./hud";

/** Share of health below which a friend's bar is red. */
const LOW = 0.3;
/** The chat's field is there a moment after its panel. */
const CHAT_MS = 60;

/** How long the question whether to leave the party stands, ms of the page's clock. */
const ARMED_MS = 3000;

const button = (what: string, label: string, look = "", more = ""): string =>
  `<button type="button" class="btn${look && ` ${look}`}"${data("p", what)}${more}>${label}</button>`;

/** Who asks for an answer, what one can do with the targeted player, and how one's friends are. */
export const partyFrameOps = hudFeature({
  /** The markup that was written last. */
  _partyHtml: null as string | null,
  /** When "Sair" was pressed: only a second press leaves. */
  _leaveArm: Number.NEGATIVE_INFINITY,

  updateParty(): void {
    const { game } = this;
    if (!game) return;
    let frame = byId("partyframe");
    if (!frame) {
      frame = makeEl("div");
      frame.id = "partyframe";
      frame.onpointerdown = (event) => {
        event.stopPropagation();
        event.preventDefault();
        const pressed = (event.target as HTMLElement).closest<HTMLElement>("[data-p]");
        if (!pressed || !this.game) return;
        ACTIONS[pressed.dataset["p"] ?? ""]?.(this.game, this);
        this.partyT = 0;
        // A second tap would answer what comes next.
        leavePlace(pressed.getBoundingClientRect());
      };
      this.root.append(frame);
      this._partyHtml = null;
    }
    const html = game.net?.connected ? asked(game) + offered(game) + friends(game, isArmed(this)) : "";
    if (html === this._partyHtml) return;
    this._partyHtml = html;
    frame.innerHTML = html;
  },
});

const isArmed = (hud: Hud): boolean => performance.now() - hud._leaveArm < ARMED_MS;

const ACTIONS: { readonly [what: string]: ((game: Game, hud: Hud) => void) | undefined } = {
  acc: (game) => void game.partyAnswer(true),
  dec: (game) => void game.partyAnswer(false),
  tacc: (game) => void game.tradeAnswer(true),
  tdec: (game) => void game.tradeAnswer(false),
  gacc: (game) => void game.giftAnswer(true),
  gdec: (game) => void game.giftAnswer(false),
  inv: (game) => void game.partyInviteTo(game.target),
  trade: (game) => void game.tradeInviteTo(game.target),
  leave(game, hud) {
    const sure = isArmed(hud);
    hud._leaveArm = sure ? Number.NEGATIVE_INFINITY : performance.now();
    if (sure) game.partyLeave();
  },
  gift(game, hud) {
    if (game.target?.isRemote) hud.openPanel("gift", game.target.id);
  },
  pm(game, hud) {
    const { target } = game;
    if (!target?.isRemote) return;
    hud.openPanel("chat");
    setTimeout(() => {
      const input = query<HTMLInputElement>("#chatinput", hud.panel);
      if (!input) return;
      input.value = `/w ${target.name} `;
      input.focus();
    }, CHAT_MS);
  },
};

function asked({ partyInvite, tradeInvite, giftInvite, trade, clock }: Game): string {
  const waits = (invite: { exp: number } | null): boolean => !!invite && invite.exp > clock;
  const box = (text: string, yes: string, yesText: string, no: string): string =>
    `<div class="pask"><p>${text}</p>${button(yes, yesText, "main")}${button(no, "Recusar")}</div>`;
  const name = (invite: { name: string } | null): string => `<b>${escapeHtml(invite?.name)}</b>`;
  return (
    (waits(partyInvite) ? box(`Convite de ${name(partyInvite)}`, "acc", "Aceitar", "dec") : "") +
    (waits(tradeInvite) && !trade ? box(`Troca com ${name(tradeInvite)}?`, "tacc", "Aceitar troca", "tdec") : "") +
    (waits(giftInvite)
      ? box(`${name(giftInvite)} quer te enviar: ${escapeHtml(giftInvite?.list)}`, "gacc", "Aceitar", "gdec")
      : "")
  );
}

function offered(game: Game): string {
  const { target, party, net, trade } = game;
  if (!target?.isRemote || !target.alive) return "";
  const leads = !party || (party.leader === net?.id && party.members.length < PARTY_MOST);
  const canTrade = !!net?.account && !trade;
  return (
    `<div class="pacts">` +
    (leads && !game.isPartyMember(target.id) ? button("inv", `+ Grupo: ${escapeHtml(target.name)}`) : "") +
    button("pm", "Mensagem") +
    (canTrade ? button("trade", "Trocar") + button("gift", "Enviar item") : "") +
    `</div>`
  );
}

function friends({ party, net, remotes }: Game, leaving: boolean): string {
  const others = party?.members.filter(({ id }) => id !== net?.id) ?? [];
  if (!others.length) return "";
  const rows = others.map(({ id, name }) => {
    const remote: RemotePlayer | undefined = remotes.get(id);
    const health = remote && remote.maxHp > 0 ? clamp01(remote.hp / remote.maxHp) : 0;
    const star = id === party?.leader ? "★ " : "";
    return (
      `<div class="pmember"${data("mid", String(id))}><span>${star}${escapeHtml(name)}${remote ? "" : " <i>(longe)</i>"}</span>` +
      `<div class="pbar${health < LOW ? " low" : ""}"><i style="width:${Math.round(health * 100)}%"></i></div></div>`
    );
  });
  const spoken = leaving ? "Toque de novo para sair do grupo" : "Sair do grupo";
  const leave = button("leave", leaving ? "Sair?" : "Sair", leaving ? "arm" : "", ` aria-label="${spoken}"`);
  const head = `<b>Grupo (${others.length + 1}/${PARTY_MOST})</b>${leave}`;
  return `<div class="pgroup"><div class="pghead">${head}</div>${rows.join("")}</div>`;
}
