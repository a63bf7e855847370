// Plays the game whose session stands in the address. The service draws each round; this page shows it.
'use strict';

const $ = id => document.getElementById(id);
const session = address.get('session');
const tell = text => (window.appMessage || console.log)(text);

let game, reels, bet = 0, busy = true, auto = false, hurry = false, freeWon = 0, stale = false, broke = false, asksHelp = false;

// ---- the line to the service

const between = 2e3, longest = 9 * 60e3;  // whoever has waited so long is led to the lobby

// Null when no answer of the service has come.
const attempt = (operation, fields, key) =>
  inTime(signal => request('game/' + operation, key, {session, ...fields}, signal)).catch(() => null);

// Asks until there is an answer, always under the same key: what was done is not done again. Null after nine minutes.
async function ask(operation, fields, promise) {
  const key = [...crypto.getRandomValues(new Uint8Array(16))].map(n => n.toString(16).padStart(2, '0')).join('');
  const began = Date.now();
  let answer, notice;
  while (!(answer = await attempt(operation, fields, key)) && Date.now() - began < longest) {
    if (!notice && Date.now() - began >= patience) {
      notice = message(text('game.no_line'), promise, text('game.again'));
      notice.then(() => { notice = null; });
    }
    await Promise.race([wait(between), ...notice ? [notice] : []]);
  }
  if (notice) $('message').onclick();  // it is told
  return answer;
}

async function sendAway(answer) {
  const expired = answer && answer.errors && answer.errors[0].code === 6;
  await message(text(expired ? 'game.back' : 'game.no_line'), text('game.reopen'), text('game.lobby'));
  tell('lobby');
}

// ---- the game rests while something covers it, or the app is away

let covered = 0;  // how often
const seen = () => new Promise(done => {
  const look = () => { if (!document.hidden) { document.removeEventListener('visibilitychange', look); done(); } };
  document.addEventListener('visibilitychange', look);
  look();
});
document.addEventListener('visibilitychange', () => {
  if (!document.hidden) return reload();
  covered++;
  if (broke) $('message').onclick();  // help comes: under it the message would outlast it
});

// Nor does it go on under the table of wins, which closes with a tap.
const read = () => new Promise(done => {
  const table = $('table');
  table.classList.contains('open') ? table.addEventListener('click', done, {once: true}) : done();
});

// So long before the player's eyes, without a break.
async function watched(ms) {
  for (let before; before !== covered;) { await read(); await seen(); before = covered; await wait(ms); }
}

// Chips, bets and free spins as the service has them; after the round when one is running.
async function reload() {
  stale = true;
  if (busy) return;
  const fresh = await attempt('open', {}, '');
  if (busy || !fresh || fresh.status !== 200) return;
  stale = false;
  game = {...game, chips: fresh.chips, bets: fresh.bets, free: fresh.free, help: fresh.help};
  showFree();
  refresh();
  if (broke && game.chips >= bet) $('message').onclick();  // help has come
}

// ---- sounds; browsers allow them after the first tap

const sound = {
  on: address.get('sound') === '1' && localStorage.sound !== 'off', context: null, made: {}, last: {},
  load() {
    const Context = window.AudioContext || window.webkitAudioContext;
    if (this.context || !Context) return;
    this.context = new Context();
    for (const name of ['game_click', 'reel_spin', 'reel_stop', 'win_small', 'win_big', 'freespins_start'])
      fetch(`/sounds/${name}.mp3`).then(answer => answer.arrayBuffer())
        .then(data => this.context.decodeAudioData(data, made => { this.made[name] = made; }, () => {})).catch(() => {});
  },
  // Gives what ends it.
  play(name, loop = false) {
    const {context, made: {[name]: buffer}} = this;
    if (!buffer || context.state !== 'running' || context.currentTime - this.last[name] < .05) return () => {};
    this.last[name] = context.currentTime;
    const voice = context.createBufferSource(), volume = context.createGain();
    Object.assign(voice, {buffer, loop});
    volume.gain.value = .8;
    voice.connect(volume).connect(context.destination);
    voice.start();
    return () => { volume.gain.setTargetAtTime(0, context.currentTime, .03); voice.stop(context.currentTime + .2); };
  },
  // Not while something covers the game.
  update() {
    if (this.context) this.on && !document.hidden ? this.context.resume() : this.context.suspend();
  },
  turn(on) {
    this.on = on;
    $('sound').classList.toggle('off', !on);
    if (on) this.load();
    this.update();
  },
};

// ---- what stands around the reels

function refresh() {
  const free = game.free ? game.free.amount : 0;
  $('bet').querySelector('b').textContent = chips(game.free ? game.free.betAmount : bet);
  $('less').disabled = busy || free > 0 || bet === game.bets[0];
  $('more').disabled = busy || free > 0 || bet === game.bets[game.bets.length - 1];
  $('most').disabled = $('more').disabled;
  const asks = asksHelp && !busy && !free && game.chips < bet;
  $('spin').classList.toggle('wait', busy && !free || asks);
  $('spin').classList.toggle('asks', asks);
  $('spin').classList.toggle('free', free > 0);
  $('spin').querySelector('b').textContent = free;
  $('auto').classList.toggle('on', auto);
}

function chooseBet(step) {
  const at = game.bets.indexOf(bet) + step;
  if (busy || game.free || !game.bets[at]) return;
  bet = game.bets[at];
  refresh();
}

// Gives whether it was the button that closed it.
function message(title, words, button, time, won = false) {
  const box = $('message'), opened = performance.now();
  if (reels) reels.showWins([]);
  box.querySelector('h1').textContent = title;
  box.querySelector('p').textContent = words;
  box.querySelector('button').textContent = button;
  box.classList.toggle('won', won);
  box.classList.add('open');
  return new Promise(done => {
    const close = event => {
      if (event && performance.now() - opened < 600) return;  // a tap that was meant for the reels
      box.classList.remove('open');
      box.onclick = null;
      done(Boolean(event && event.target.closest('button')));
    };
    box.onclick = close;
    if (time) watched(time).then(() => box.onclick === close && close());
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
  if (!game.free && game.chips < bet) return noChips();
  busy = true; hurry = false;
  if (!freeWon) $('win').querySelector('b').textContent = '0';
  refresh();
  reels.spin();
  tell('reels::turn');  // the app keeps the news of the round until this page has told all of it
  const still = sound.play('reel_spin', true);

  const [round] = await Promise.all([ask('round', {bet}, text('game.round_waits')), wait(450)]);
  if (!round || round.status !== 200) return still(), trouble(round);
  const wasFree = round.wasFree;
  if (wasFree && game.free) { game.free = {...game.free, amount: Math.max(0, game.free.amount - 1)}; refresh(); }

  await seen();
  await stopReels(round);
  still();
  game.chips = round.chips;
  game.free = round.free;
  reels.showWins(round.wins, game.table.lines);
  if (round.win) await celebrate(round, wasFree);
  if (round.newFreeSpins) sound.play('freespins_start');
  if (round.newFreeSpins) await message(text('game.free', {count: round.newFreeSpins}), text('game.free_text'), text('game.start'), 4000);
  if (wasFree && !game.free) {
    if (freeWon) reels.rain(50);
    const sum = freeWon ? chips(freeWon) : text('game.free_none');
    await message(text('game.free_over'), sum, text(freeWon ? 'page.great' : 'page.close'), 6000, freeWon > 0);
    if (round.bet !== bet) auto = false;  // what the next round costs has not been shown yet
  }
  tell('reels::stand');
  if (!game.free) freeWon = 0;
  else if (!wasFree && !round.newFreeSpins) auto = false, await wait(1500);  // a pot brought them, which the app tells first
  showFree();
  busy = false;
  refresh();
  if (stale) await reload();
  if (!auto && !game.free) return;
  await watched(round.win && !hurry ? 900 : 250);  // who opens another game over this one has done with it
  if (!busy && (auto || game.free && wasFree | round.newFreeSpins)) spin();
}

async function noChips() {
  if (asksHelp) return;
  const before = covered, rest = asks => { asksHelp = asks; refresh(); };
  const needs = () => covered === before && !game.free && game.chips < bet;  // nor does who has been to the shop
  rest(true);
  await reload();  // some may have come without the app's telling, such as a prize
  if (covered === before && !needs()) return rest(false), spin();
  for (let waits = 0; game.help && needs() && waits < 120; waits++) {  // until the help covers the game
    if (waits % 12 === 0) tell(`layer::${game.help}::bailout-offer`);  // opens it once, and again when it was lost
    await wait(250);
  }
  auto = false;  // also when it was tapped meanwhile
  rest(false);
  if (game.help || !needs()) return;
  broke = true;
  const words = game.chips < game.bets[0] ? 'game.none_left' : 'game.no_chips_text';
  const shops = await message(text('game.no_chips'), text(words), text('page.shop'));
  broke = false;
  if (shops) tell('shop');
}

async function stopReels(round) {
  let signs = 0, last = 0;
  for (let i = 0; i < 5; i++) {
    if (signs === 2 && !hurry && !round.isCelebrated) await wait(650);  // one more would bring free spins
    last = reels.stop(i, round.reels[i]);
    if (round.reels[i].includes(10)) signs++;
    await wait(hurry ? 20 : 150);
  }
  await wait(last - (hurry ? 20 : 150) + 40);
}

// Some wins the app celebrates itself, as soon as they have been counted. Until then no other round begins.
async function celebrate(round, wasFree) {
  const before = wasFree ? freeWon : 0, times = round.win / round.bet;
  if (wasFree) freeWon += round.win;
  sound.play(times >= 15 ? 'win_big' : 'win_small');
  if (times >= 15) reels.rain(Math.min(120, 30 + times));
  await countUp(before, before + round.win, Math.min(round.isCelebrated ? 500 : 2200, 350 + times * 90));
  if (round.isCelebrated) tell('reels::stand'), await wait(1500), tell('reels::turn');
  else if (times >= 15) await message(text(times >= 50 ? 'game.mega' : 'game.big'), chips(round.win), text('game.collect'), 3000, true);
}

async function trouble(round) {
  for (let i = 0; i < 5; i++) reels.stop(i, [5 + i % 5, 1 + i % 4, 9 - i % 5]);
  tell('reels::stand');
  auto = false;
  if (!round || round.status === 403) return sendAway(round);
  if (round.errors && round.errors[0].code === 2) {  // the chips were spent on another device
    busy = false;
    game.chips = 0;
    return noChips();
  }
  const again = await message('', text('game.no_line_text'), text('game.again'));
  busy = false;
  refresh();
  if (again) spin();
}

function showFree() {
  if (reels.free === Boolean(game.free)) return;
  reels.free = Boolean(game.free);
  reels.drawGround();
}

function showTable() {
  const box = $('table').firstElementChild, {pays} = game.table;
  box.textContent = '';
  const line = (symbol, words) => {
    const figure = document.createElement('figure'), canvas = document.createElement('canvas');
    canvas.width = canvas.height = reels.cell;
    canvas.getContext('2d').drawImage(reels.symbols[symbol], 0, 0);
    const label = document.createElement('div');
    label.innerHTML = words;
    figure.append(canvas, label);
    box.append(figure);
  };
  const wins = symbol => [5, 4, 3, 2].filter(n => pays[symbol][n - 1])
    .map(n => `<span><i>${n}×</i> <em>${chips(pays[symbol][n - 1] * bet / 10)}</em></span>`).join('<br>');
  for (let symbol = 1; symbol <= 9; symbol++) line(symbol, wins(symbol));
  line(0, text('game.wild'));
  line(10, `${wins(10)}<br>${text('game.signs')}`);
  const small = document.createElement('small');
  small.textContent = text('game.lines', {bet: chips(bet)});
  box.append(small);
  $('table').classList.add('open');
  covered++;
  const room = .98 * $('table').clientWidth;  // the wins of a large bet are wide
  box.style.transform = `scale(${Math.min(1, room / box.offsetWidth)})`;
}

// ---- what the app calls

window.casinoReloadCoins = reload;
window.casinoStartFreeSpins = async () => {
  do await seen(), await wait(250); while (busy || document.hidden);
  await reload();
  await watched(250);  // on a slow line he has gone on to something else
  if (game.free && !busy) spin();
};
window.casinoGetGameSession = () => {};

async function start() {
  await said;
  game = await ask('open', {}, text('game.open_waits'));
  if (!game || game.status !== 200) return sendAway(game);
  document.title = game.name;
  bet = game.bets.includes(game.bet) && game.bet <= game.chips ? game.bet : [...game.bets].reverse().find(b => b * 100 <= game.chips) || game.bets[0];
  reels = new Reels(game, () => sound.play('reel_stop'));
  reels.free = Boolean(game.free);
  if (game.free) freeWon = game.free.won || 0;  // before the game was left
  $('win').querySelector('b').textContent = chips(freeWon);
  if (document.fonts) await document.fonts.load('900 40px "Lato Black"').catch(() => {});
  await reels.resize();
  busy = false;
  refresh();
  $('machine').classList.remove('loading');
  let later;
  addEventListener('resize', () => { clearTimeout(later); later = setTimeout(() => reels.resize(), 100); });

  $('spin').onclick = spin;
  $('reels').onclick = () => { if (busy) hurry = true; };
  $('auto').onclick = () => { auto = !auto; refresh(); if (auto && !busy) spin(); };
  $('less').onclick = () => chooseBet(-1);
  $('more').onclick = () => chooseBet(1);
  $('most').onclick = () => { if (busy || game.free) return; bet = game.bets[game.bets.length - 1]; refresh(); };
  sound.turn(sound.on);
  for (const event of ['pointerdown', 'keydown', 'visibilitychange']) addEventListener(event, () => sound.update(), true);
  addEventListener('click', event => event.target.closest('button') && sound.play('game_click'), true);
  $('sound').onclick = () => { sound.turn(!sound.on); localStorage.sound = sound.on ? 'on' : 'off'; };
  $('info').onclick = showTable;
  $('table').onclick = () => $('table').classList.remove('open');
  $('shop').onclick = () => tell('shop');
  addEventListener('keydown', event => { if (event.code === 'Space' && !event.repeat) { event.preventDefault(); spin(); } });
  if (game.free && document.hidden) casinoStartFreeSpins();  // the app tells of them: they begin as soon as that is read
}
start();
