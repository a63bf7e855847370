// Plays the game whose session stands in the address. The service draws each round; this page shows it.
'use strict';

const $ = id => document.getElementById(id);
const session = new URLSearchParams(location.search).get('session');
const tell = text => (window.appMessage || console.log)(text);
const wait = ms => new Promise(done => setTimeout(done, ms));
const chips = number => String(Math.floor(number)).replace(/\B(?=(\d{3})+$)/g, ' ');

let game, reels, bet = 0, busy = false, auto = false, hurry = false, freeWon = 0;

async function ask(operation, fields) {
  const answer = await fetch('/service/game/' + operation, {method: 'POST', body: JSON.stringify({session, ...fields})});
  return answer.json();
}

// ---- sounds, made here; off until the player wants them

const sound = {
  context: null,
  tone(pitch, after = 0, length = .12, kind = 'triangle') {
    if (!this.context) return;
    const start = this.context.currentTime + after, voice = this.context.createOscillator(), volume = this.context.createGain();
    voice.type = kind; voice.frequency.value = pitch;
    volume.gain.setValueAtTime(.18, start); volume.gain.exponentialRampToValueAtTime(.001, start + length);
    voice.connect(volume).connect(this.context.destination);
    voice.start(start); voice.stop(start + length);
  },
  tune(pitches, step = .09) { pitches.forEach((pitch, i) => this.tone(pitch, i * step, .22)); },
  toggle() {
    const Context = window.AudioContext || window.webkitAudioContext;
    if (this.context) { this.context.close(); this.context = null; } else if (Context) this.context = new Context();
    $('sound').classList.toggle('off', !this.context);
    this.tone(880);
  },
};

// ---- what stands around the reels

function refresh() {
  const free = game.free ? game.free.amount : 0;
  $('bet').querySelector('b').textContent = chips(game.free ? game.free.betAmount : bet);
  $('less').disabled = busy || free > 0 || bet === game.bets[0];
  $('more').disabled = busy || free > 0 || bet === game.bets[game.bets.length - 1];
  $('spin').classList.toggle('wait', busy && !free);
  $('spin').classList.toggle('free', free > 0);
  $('spin').querySelector('b').textContent = free;
  $('auto').classList.toggle('on', auto);
}

function chooseBet(step) {
  const at = game.bets.indexOf(bet) + step;
  if (busy || game.free || !game.bets[at]) return;
  bet = game.bets[at];
  sound.tone(500 + 40 * at);
  refresh();
}

function message(title, text, button, time) {
  const box = $('message');
  if (reels) reels.showWins([]);
  box.querySelector('h1').textContent = title;
  box.querySelector('p').textContent = text;
  box.querySelector('button').textContent = button;
  box.classList.add('open');
  return new Promise(done => {
    const close = () => { box.classList.remove('open'); box.onclick = null; done(); };
    box.onclick = close;
    if (time) setTimeout(() => box.onclick === close && close(), time);
  });
}

async function countUp(from, to, time) {
  const field = $('win').querySelector('b'), began = performance.now();
  await new Promise(done => {
    const step = now => {
      const part = hurry ? 1 : Math.min(1, (now - began) / time);
      field.textContent = chips(from + (to - from) * part);
      part < 1 ? requestAnimationFrame(step) : done();
    };
    requestAnimationFrame(step);
  });
}

// ---- a round

async function spin() {
  if (busy) { hurry = true; return; }
  if (!game.free && game.chips < bet) { auto = false; refresh(); await message('Not enough chips', 'Choose a lower bet, or get more chips.', 'To the shop', 0); return tell('shop'); }
  busy = true; hurry = false;
  if (!game.free) $('win').querySelector('b').textContent = '0';
  refresh();
  reels.spin();
  sound.tone(220, 0, .2);

  const [round] = await Promise.all([ask('round', {bet}).catch(() => null), wait(450)]);
  if (!round || round.status !== 200) return trouble(round);
  const wasFree = round.wasFree;
  if (wasFree) { game.free = {...game.free, amount: Math.max(0, game.free.amount - 1)}; refresh(); }

  await stopReels(round);
  game.chips = round.chips;
  game.free = round.free;
  reels.showWins(round.wins, game.table.lines);
  if (round.win) await celebrate(round, wasFree);
  if (round.newFreeSpins) await message(round.newFreeSpins + ' free spins!', 'All wins pay double.', 'Start', 4000);
  if (wasFree && !game.free) {
    if (freeWon) reels.rain(50);
    await message('Free spins over', 'You won ' + chips(freeWon) + ' chips.', 'Great!', 6000);
  }
  if (!game.free) freeWon = 0;
  showFree();
  busy = false;
  refresh();
  if (auto || game.free) { await wait(round.win && !hurry ? 900 : 250); if (!busy && (auto || game.free && wasFree | round.newFreeSpins)) spin(); }
}

async function stopReels(round) {
  let signs = 0, last = 0;
  for (let i = 0; i < 5; i++) {
    if (signs === 2 && !hurry) await wait(650);  // one more would bring free spins
    last = reels.stop(i, round.reels[i]);
    if (round.reels[i].includes(10)) signs++;
    await wait(hurry ? 20 : 150);
  }
  await wait(last - (hurry ? 20 : 150) + 40);
}

async function celebrate(round, wasFree) {
  const before = wasFree ? freeWon : 0, times = round.win / round.bet;
  if (wasFree) freeWon += round.win;
  sound.tune(times >= 5 ? [523, 659, 784, 1047, 1319] : [659, 880]);
  if (times >= 15) reels.rain(Math.min(120, 30 + times));
  await countUp(before, before + round.win, Math.min(2200, 350 + times * 90));
  if (times >= 15) await message(times >= 50 ? 'Mega win!' : 'Big win!', chips(round.win), 'Collect', 3000);
}

async function trouble(round) {
  for (let i = 0; i < 5; i++) reels.stop(i, [5 + i % 5, 1 + i % 4, 9 - i % 5]);
  auto = false;
  const expired = round && round.errors && round.errors[0].code === 6;
  await message(expired ? 'Welcome back' : 'No connection', expired ? 'Please open the game again.' : 'The reels could not turn. Your chips are safe.', expired ? 'To the lobby' : 'Try again');
  busy = false;
  refresh();
  if (expired) tell('lobby');
}

function showFree() {
  if (reels.free === Boolean(game.free)) return;
  reels.free = Boolean(game.free);
  reels.drawGround();
}

function showTable() {
  const box = $('table').firstElementChild, {pays} = game.table;
  box.textContent = '';
  const line = (symbol, text) => {
    const figure = document.createElement('figure'), canvas = document.createElement('canvas');
    canvas.width = canvas.height = reels.cell;
    canvas.getContext('2d').drawImage(reels.symbols[symbol], 0, 0);
    const words = document.createElement('div');
    words.innerHTML = text;
    figure.append(canvas, words);
    box.append(figure);
  };
  for (let symbol = 1; symbol <= 9; symbol++)
    line(symbol, [5, 4, 3, 2].filter(n => pays[symbol][n - 1]).map(n => `${n} <em>${chips(pays[symbol][n - 1] * bet / 10)}</em>`).join('<br>'));
  line(0, 'Stands for<br>every symbol<br>but free spins');
  line(10, '3 to 5 bring<br><em>10 to 20</em><br>free spins');
  const small = document.createElement('small');
  small.textContent = 'Ten lines, from left to right. Wins for a bet of ' + chips(bet) + ' chips; free spins pay double.';
  box.append(small);
  $('table').classList.add('open');
}

// ---- what the app calls

window.casinoReloadCoins = async () => { const fresh = await ask('open'); if (fresh.status === 200 && !busy) { game = {...game, chips: fresh.chips, bets: fresh.bets, free: fresh.free}; showFree(); refresh(); } };
window.casinoStartFreeSpins = async () => { await window.casinoReloadCoins(); if (game.free) spin(); };
window.casinoGetGameSession = () => {};

async function start() {
  game = await ask('open').catch(() => ({}));
  if (game.status !== 200) { await message('Welcome back', 'Please open the game again.', 'To the lobby'); return tell('lobby'); }
  document.title = game.name;
  bet = [...game.bets].reverse().find(b => b * 50 <= game.chips) || game.bets[0];
  reels = new Reels(game, () => sound.tone(150, 0, .09, 'square'));
  reels.free = Boolean(game.free);
  if (document.fonts) await document.fonts.load('900 40px "Lato Black"').catch(() => {});
  await reels.resize();
  refresh();
  let later;
  addEventListener('resize', () => { clearTimeout(later); later = setTimeout(() => reels.resize(), 100); });

  $('spin').onclick = spin;
  $('reels').onclick = () => { if (busy) hurry = true; };
  $('auto').onclick = () => { auto = !auto; refresh(); if (auto && !busy) spin(); };
  $('less').onclick = () => chooseBet(-1);
  $('more').onclick = () => chooseBet(1);
  $('most').onclick = () => { if (busy || game.free) return; bet = game.bets[game.bets.length - 1]; refresh(); };
  $('sound').onclick = () => sound.toggle();
  $('info').onclick = showTable;
  $('table').onclick = () => $('table').classList.remove('open');
  $('lobby').onclick = () => tell('lobby');
  $('shop').onclick = () => tell('shop');
  addEventListener('keydown', event => { if (event.code === 'Space' && !event.repeat) { event.preventDefault(); spin(); } });
}
start();
