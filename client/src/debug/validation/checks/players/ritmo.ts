import { readStored } from "../../../../base/storage";
import { STAT_MAX } from "../../../../data/index";
import { rateChance, rateGain } from "../../../../game/rules/skill-gain";
import { bareNet } from "../../fixtures/fake-net";
import { wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

const check = checksOf("skills");
const TINY = 1e-6;

check(
  31,
  "ritmo de treino do servidor (skillRate/statRate): ×1 não muda nada; ×30 sobe chance, ganho e intervalo; cfg do servidor e /rate offline",
  (a, d) => {
    const { g } = d;
    swap(g, "net", null);
    swap(g, "netCfg", null);
    onEnd(() => {
      g.localCfg = { skillRate: 1, statRate: 1 };
      g.skillCDm = {};
      localStorage.removeItem("tessmar_rate");
    });
    const setRate = (skillRate: number, statRate = skillRate) => {
      g.localCfg = { skillRate, statRate };
      g.skillCDm = {};
    };
    const withDraws = (draws: number[], run: () => void) => {
      const { random } = Math;
      const left = [...draws];
      Math.random = () => (left.length > 1 ? left.shift() : left[0]) ?? 0;
      try {
        run();
      } finally {
        Math.random = random;
      }
    };
    const gain = (skill: string, value: number, difficulty: number, ...draws: number[]): number => {
      d.skill(skill, value);
      g.skillCD = {};
      withDraws(draws, () => g.gainSkill(skill, difficulty));
      return g.state.skills[skill] ?? 0;
    };

    a.eq(JSON.stringify(rateChance(0.05, 1)), '{"chance":0.05,"extra":1}', "×1: chance intacta");
    const high = rateChance(0.05, 30);
    a.near(high.chance, 0.9, 1e-9, "×30: chance 0,05 → 0,9 (teto)");
    a.near(high.chance * high.extra, 1.5, 1e-9, "o que sobra vira ganho (extra 1,67)");
    const low = rateChance(0.01, 30);
    a.near(low.chance, 0.3, 1e-9, "×30 sobre 0,01");
    a.eq(low.extra, 1, "sem extra");
    a.near(rateChance(0.3, 0.5).chance, 0.15, 1e-9, "×0,5 deixa mais lento");
    let sum = 0;
    for (let p = 0; p < 1000; p++) sum += rateGain(0.1, 1.67, () => (p + 0.5) / 1000);
    a.near(sum / 1000, 0.167, 0.001, "média do ganho arredondado");
    a.near(
      rateGain(0.2, 10, () => 0.5),
      2,
      TINY,
      "ganho ×10",
    );
    a.ok(rateGain(0.1, 1.5, () => 0.9) === 0.1 && rateGain(0.1, 1.5, () => 0.1) === 0.2, "arredonda para 0,1 ou 0,2");

    setRate(1);
    a.near(gain("pesca", 60, 70, 0.04), 60.1, TINY, "×1: sorteio 0,04 sobe 0,1");
    a.near(gain("pesca", 60, 70, 0.5), 60, TINY, "×1: sorteio 0,5 não sobe");
    setRate(30);
    a.near(gain("pesca", 60, 70, 0.5, 0.1), 60.2, TINY, "×30: sorteio 0,5 sobe e ganha 0,2");
    a.near(gain("pesca", 60, 70, 0.95), 60, TINY, "×30: acima de 0,9 ainda falha");
    const once = gain("pesca", 60, 70, 0.001);
    const again = (): number => {
      withDraws([0.001], () => g.gainSkill("pesca", 70));
      return g.state.skills.pesca ?? 0;
    };
    a.near(again(), once, TINY, "logo em seguida: intervalo ainda vale");
    d.step(0.2);
    a.gt(again(), once, "0,2 s depois sobe de novo");

    const strength = (from: number, ...draws: number[]): number => {
      d.stats({ str: from, dex: 50, int: 50 });
      gain("mineracao", 40, 40, ...draws);
      return g.state.stats.str;
    };
    a.near(strength(50, 0, 0.5, 0.5, 0.5), 52, TINY, "×30: Força +2,0");
    setRate(1);
    a.near(strength(50, 0, 0.5), 50, TINY, "×1: sorteio 0,5 não sobe atributo");
    setRate(30);
    a.eq(strength(STAT_MAX - 0.5, 0, 0.5, 0.5, 0.5), STAT_MAX, "atributo para no máximo");
    setRate(1, 30);
    a.near(strength(50, 0, 0.5, 0.5), 52, TINY, "statRate separado: só os atributos ×30");

    const panel = () => wholeHud(d).htmlSkills();
    setRate(30);
    a.ok(panel().includes("Ritmo de treino ×30"), "o painel mostra o ritmo");
    setRate(1);
    a.ok(!panel().includes("Ritmo de treino"), "×1: sem aviso");

    bareNet(g);
    g.onNet({ t: "cfg", skillRate: 30, statRate: 5 });
    a.ok(g.trainRate("skillRate") === 30 && g.trainRate("statRate") === 5, "o ritmo do servidor vale");
    a.ok(panel().includes("servidor de testes"), "e o painel diz de quem é");
    g.sendChat("/rate 2");
    a.eq(g.trainRate(), 30, "divivi, /rate não muda o ritmo do servidor");
    g.onNet({ t: "cfg", skillRate: 1_000_000 });
    a.eq(g.trainRate(), 1, "valor fora da faixa vira 1");
    if (g.net) g.net.connected = false;
    g.onNet({ t: "cfg", skillRate: 30 });
    a.eq(g.trainRate(), 1, "desconectado: o do servidor não vale");

    g.net = null;
    g.sendChat("/rate 10");
    a.eq(g.trainRate(), 10, "/rate 10");
    a.eq(readStored("tessmar_rate"), "10", "guardado no navegador");
    g.localCfg = null;
    a.eq(g.trainRate(), 10, "relido do navegador");
    g.sendChat("/rate 1");
    a.eq(g.trainRate(), 1, "/rate 1");
    a.eq(readStored("tessmar_rate"), null, "e apaga a chave");
  },
);
