/*
 * Draws the company panel and passes its buttons on to the game. Without a company it offers
 * founding one; with one it lists the members and, near a bank, the common chest beside the
 * player's bag. The chest is not there from the start: binding the panel asks for it when it is
 * missing, and chestHtml shows a waiting line until game.coChest is set. Requests go through the
 * game's co methods, and some redraw the panel at once when the call reports success.
 */
import { escapeHtml } from "../../../base/text";
import { BANK_HINT, nearBank } from "../../../data/bankers";
import { NAME_MAX } from "../../../net/rules/messages";
import { COMPANY, chestRefusal } from "../../../net/rules/refusals";
import type { Company } from "../../../net/types";
import { byId, onClick, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";
import { shownStacks } from "../trade/shown-goods";
import { bagCells, goldFrom, whyOffline } from "./bag-choice";

/**
 * Shown with the founding form and when companies are unavailable; members get a shorter line
 * instead.
 */
const NOTE =
  `<p class="cnote hint">Companhia: um grupo que dura além do logout. Nome e sigla (2 a 4 letras) aparecem na plaqueta; /c fala com todos; o cofre comum fica no banco. ` +
  `Fundar custa ${COMPANY.create} de ouro; até ${COMPANY.max} membros.</p>`;

/** Milliseconds during which the chest is not asked for again. */
const ASK_MS = 1500;

/** A company: founding, members and the common chest. */
export const companyPanelOps = hudFeature({
  /** A request for the chest is under way. */
  _coAsk: false,

  htmlCompany(): string {
    const { game } = this;
    if (!game) return "";
    // This test comes before the invitation is read, so one that is pending stays hidden while
    // companies cannot be used.
    if (!game.coReady(true))
      return `${NOTE}<p class="cnote warn">A companhia só funciona online. ${whyOffline(this, "Este servidor não tem companhias.")}</p>`;
    const { coInvite: invite, company } = game;
    // An invitation goes above either view, so it can be answered whether or not the player has a
    // company. The two buttons carry "1" and an empty value, which bindCompany turns into true and
    // false.
    const asked = invite
      ? `<div class="cnote"><b>${escapeHtml(invite.from)}</b> convidou você para ${escapeHtml(invite.name)} [${escapeHtml(invite.tag)}].` +
        `<div class="btns"><button type="button" class="btn main"${data("coans", "1")}>Aceitar</button>` +
        `<button type="button" class="btn"${data("coans", "")}>Recusar</button></div></div>`
      : "";
    return asked + (company ? this.membersHtml(company) : this.foundingHtml());
  },

  foundingHtml(): string {
    // Gold equal to the price is enough; one coin less disables the button. With no game running
    // the gold counts as 0.
    const short = (this.game?.state.gold ?? 0) < COMPANY.create;
    return (
      `${NOTE}<p class="baghead"><b>Fundar uma companhia</b></p><div class="btns">` +
      `<label class="tfield wide"><span>Nome</span><input type="text" id="coname" maxlength="24" autocomplete="off" placeholder="3 a 24 letras"></label>` +
      `<label class="tfield"><span>Sigla</span><input type="text" id="cotag" class="caps" maxlength="4" autocomplete="off" placeholder="2 a 4 letras"></label>` +
      `<button type="button" class="btn main" id="cocreate"${short ? " disabled" : ""}>Fundar (${COMPANY.create} de ouro)</button></div>`
    );
  },

  membersHtml({ name, tag, leader, members, max, me }: Company): string {
    const rows = members.map((member) => {
      const who = escapeHtml(member.name);
      // The controls need me to be set and are left out on the leader's own row, so the leader
      // cannot be expelled or promoted from here.
      const manage =
        me && !member.lead
          ? `<button type="button" class="btn"${data("colead", member.name)}>Tornar líder</button>` +
            `<button type="button" class="btn danger"${data("cokick", member.name)}>Expulsar</button>`
          : "";
      const state = member.on ? `<small class="ok">online</small>` : `<small>offline</small>`;
      return `<div class="vrow"><span>${who}${member.lead ? ` <small class="gold">líder</small>` : ""}${state}</span>${manage}</div>`;
    });
    const invite = me
      ? `<div class="btns"><label class="tfield wide"><span>Convidar</span><input type="text" id="coinv" maxlength="${NAME_MAX}" autocomplete="off" placeholder="nome (online)"></label>` +
        `<button type="button" class="btn" id="coinvb">Convidar</button></div>`
      : "";
    return (
      `<p class="cnote">${escapeHtml(name)} [${escapeHtml(tag)}] · líder ${escapeHtml(leader)} · ${members.length}/${max} membros. Fale com todos com /c mensagem.</p>` +
      `${this.chestHtml()}<p class="baghead"><b>Membros</b></p><div class="rows">${rows.join("")}</div>${invite}` +
      `<div class="btns"><button type="button" class="btn danger" id="coleave">Sair da companhia</button></div>`
    );
  },

  chestHtml(): string {
    const { game } = this;
    if (!game) return "";
    const { coChest: chest, pos, state } = game;
    // The place is checked before the chest: away from the bank the hint is shown even if a chest
    // was already loaded.
    if (!nearBank(pos.x, pos.z))
      return `<p class="cnote">O cofre comum fica no banco: fale com ${escapeHtml(BANK_HINT)}.</p>`;
    if (!chest) return `<p class="muted">Abrindo o cofre…</p>`;
    // reverse works in place, so it is given a copy; otherwise each drawing would flip the game's
    // own log. The last entry comes first on the panel.
    const log = [...chest.log].reverse().map(({ who, txt }) => `<li>${escapeHtml(who)} ${escapeHtml(txt)}</li>`);
    return (
      `<div class="stores"><div><div class="baghead"><b>Cofre da companhia (${chest.items.length}/${chest.cap}) · ${chest.gold} de ouro</b></div>` +
      `${bagCells(this, chest.items, { control: "cotake", hint: " — toque para retirar", empty: "vazio" })}</div>` +
      `<div><div class="baghead"><b>Sua mochila — toque para guardar a pilha inteira</b></div>` +
      `${bagCells(this, state.inv, { control: "codep", refusal: chestRefusal, hint: " — toque para guardar", empty: "vazia" })}</div></div>` +
      `<div class="btns"><label class="tfield"><span>Ouro</span><input type="number" id="cogold" inputmode="numeric" min="0"></label>` +
      `<button type="button" class="btn" id="cogin">Guardar ouro</button><button type="button" class="btn" id="cogout">Retirar ouro</button></div>` +
      (log.length ? `<p class="baghead"><b>Registro</b></p><ul class="register">${log.join("")}</ul>` : "")
    );
  },

  bindCompany(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    // Asks only when there is a company, its chest is missing, no request is fresh and the bank is
    // near. Without the _coAsk test, a redraw while the answer is on its way would send the
    // request again.
    if (game.company && !game.coChest && !this._coAsk && nearBank(game.pos.x, game.pos.z)) {
      // Set before the request goes out, so that a binding caused by the call itself finds it
      // already true.
      this._coAsk = true;
      // The flag falls by time alone, whether or not an answer came, so a lost request can be
      // repeated at a later binding.
      setTimeout(() => {
        this._coAsk = false;
      }, ASK_MS);
      game.coChestOpen();
    }
    // A missing field reads as empty text, since which fields exist depends on the view that was
    // drawn.
    const typed = (id: string): string => query<HTMLInputElement>(`#${id}`, panel)?.value.trim() ?? "";
    // Both lists are passed as functions, so the current one can be read at the tap: the bag and
    // the chest may have changed since the cells were drawn. A negative place means that there is
    // nothing to send.
    const inBag = shownStacks(() => game.state.inv);
    const inChest = shownStacks(() => game.coChest?.items ?? []);
    onData(panel, "coans", (yes) => game.coAnswer(yes === "1"));
    onClick(panel, "#cocreate", () => game.coCreate(typed("coname"), typed("cotag")));
    onClick(panel, "#coinvb", () => {
      // An empty name sends nothing, and the panel is drawn anew only if the game accepted the
      // call.
      if (typed("coinv") && game.coInviteTo(typed("coinv"))) this.freshPanel();
    });
    onData(panel, "colead", (name) => game.coLead(name));
    onData(panel, "cokick", (name) => game.coKick(name));
    onData(panel, "codep", (index) => {
      const at = inBag(index);
      if (at >= 0) game.coDeposit(at);
    });
    onData(panel, "cotake", (index) => {
      const at = inChest(index);
      if (at >= 0) game.coTake(at);
    });
    // goldFrom wants an upper bound, but here it is only the largest exact integer, so the sum is
    // not held to the gold in bag or chest. It still cleans the text: 12.9 becomes 12, and letters
    // or a negative number become 0.
    const most = Number.MAX_SAFE_INTEGER;
    onClick(panel, "#cogin", () => {
      // No place and a quantity of 0 mark a transfer of gold alone; coTake below is called the
      // same way.
      if (game.coDeposit(null, 0, goldFrom(typed("cogold"), most))) this.freshPanel();
    });
    onClick(panel, "#cogout", () => {
      if (game.coTake(null, 0, goldFrom(typed("cogold"), most))) this.freshPanel();
    });
    // Leaving takes two taps. The first marks the button and changes its label, the second finds
    // the mark and leaves. The mark lives on the element, so a button drawn anew asks again.
    onClick(panel, "#coleave", (button) => {
      if (button.dataset["sure"]) game.coLeave();
      button.dataset["sure"] = "1";
      button.textContent = "Toque de novo para sair";
    });
    // Only the founding form has this field, hence the optional call.
    byId("cotag")?.setAttribute("autocapitalize", "characters");
  },
});
