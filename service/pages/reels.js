// Draws the machine: its ground and frame once, the reels while they turn, wins and coins above them.
'use strict';

const SPEED = 24;  // symbols a second

// The dots of the screen in one pixel of the page, also where the app enlarges it: no border is thinner than a dot.
function density() {
  const line = document.body.appendChild(document.createElement('i'));
  line.style.border = '.01px solid';
  const width = parseFloat(getComputedStyle(line).borderTopWidth);
  line.remove();
  return 1 / width;
}

class Reels {
  constructor(game, onStop) {
    this.game = game;
    this.onStop = onStop;  // (reel)
    this.canvas = {};
    for (const id of ['ground', 'reels', 'show']) this.canvas[id] = document.getElementById(id);
    this.reels = Array.from({length: 5}, () => ({at: 2, from: 2, to: 2, began: 0, time: 0, turns: false, cells: {}}));
    this.coins = [];
    this.wins = null;
  }

  async resize() {
    const scale = density(), width = Math.round(innerWidth * scale), height = Math.round(innerHeight * scale);
    const unit = this.unit = Math.min(width / 570, height / 290);
    const cell = this.cell = Math.floor(Math.min((height - 62 * unit) / 3, (width - 196 * unit) / 5));
    this.left = Math.round((width - cell * 5) / 2);
    this.top = Math.round((height - 42 * unit - cell * 3) / 2);
    document.documentElement.style.setProperty('--u', unit / scale + 'px');
    document.documentElement.style.setProperty('--side', (this.left - 9 * unit) / scale + 'px');
    const place = (canvas, x, y, w, h) => {
      canvas.width = w; canvas.height = h;
      Object.assign(canvas.style, {left: x / scale + 'px', top: y / scale + 'px', width: w / scale + 'px', height: h / scale + 'px'});
    };
    place(this.canvas.ground, 0, 0, width, height);
    place(this.canvas.show, 0, 0, width, height);
    place(this.canvas.reels, this.left, this.top, cell * 5, cell * 3);
    this.symbols = await makeSymbols(this.game, cell);
    this.blurred = this.symbols.map(symbol => {
      for (let by = cell / 4; by >= .5; by /= 2) symbol = this.smear(symbol, by);
      return this.smear(symbol, 0, 1);  // twice, or it would be pale
    });
    this.background = this.background || await picture(`/production/games-live/${this.game.slug}/bg@2x.png`);
    this.column = this.makeColumn();
    this.drawGround();
    this.draw(0);
  }

  // The mean of a picture and itself further down. Over half a cell in all, step by step, no edge is left.
  smear(picture, by, strength = .5) {
    const canvas = document.createElement('canvas');
    canvas.width = this.cell; canvas.height = this.cell * 1.5;
    const g = canvas.getContext('2d');
    if (by) g.globalCompositeOperation = 'lighter';
    g.globalAlpha = strength;
    g.drawImage(picture, 0, 0); g.drawImage(picture, 0, by);
    return canvas;
  }

  makeColumn() {
    const canvas = document.createElement('canvas'), cell = this.cell;
    canvas.width = cell; canvas.height = cell * 3;
    const g = canvas.getContext('2d');
    const fill = g.createLinearGradient(0, 0, 0, cell * 3);
    for (const [at, by] of [[0, -.88], [.25, -.66], [.5, -.56], [.75, -.66], [1, -.88]]) fill.addColorStop(at, tone(this.game.colors[0], by));
    g.fillStyle = fill; g.fillRect(0, 0, cell, cell * 3);
    const edge = g.createLinearGradient(0, 0, cell, 0);
    edge.addColorStop(0, 'rgba(20,5,31,.75)'); edge.addColorStop(.07, 'rgba(20,5,31,0)'); edge.addColorStop(.93, 'rgba(20,5,31,0)'); edge.addColorStop(1, 'rgba(20,5,31,.75)');
    g.fillStyle = edge; g.fillRect(0, 0, cell, cell * 3);
    return canvas;
  }

  drawGround() {
    const {ground} = this.canvas, g = ground.getContext('2d'), w = ground.width, h = ground.height, unit = this.unit;
    const [one, two] = this.free ? ['#d43afd', '#ff8a1e'] : this.game.colors;
    const glow = g.createRadialGradient(w / 2, h * .42, 0, w / 2, h * .42, w * .62);
    glow.addColorStop(0, tone(one, .15)); glow.addColorStop(.45, tone(one, -.35)); glow.addColorStop(1, '#14051f');
    g.fillStyle = glow; g.fillRect(0, 0, w, h);
    if (this.background && !this.free) { g.globalAlpha = .55; g.drawImage(this.background, 0, 0, w, h); g.globalAlpha = 1; }
    else {  // rays behind the machine
      g.fillStyle = tone(two, .1); g.globalAlpha = .13;
      for (let i = 0; i < 24; i++) {
        const a = i * Math.PI / 12;
        g.beginPath(); g.moveTo(w / 2, h * .42); g.lineTo(w / 2 + w * Math.cos(a), h * .42 + w * Math.sin(a)); g.lineTo(w / 2 + w * Math.cos(a + .13), h * .42 + w * Math.sin(a + .13)); g.fill();
      }
      g.globalAlpha = 1;
    }
    const foot = g.createLinearGradient(0, h - 75 * unit, 0, h);
    foot.addColorStop(0, 'rgba(20,5,31,0)'); foot.addColorStop(.5, 'rgba(20,5,31,.8)'); foot.addColorStop(1, '#14051f');
    g.fillStyle = foot; g.fillRect(0, h - 75 * unit, w, 75 * unit);
    // the machine stands in a spotlight: the page ends in the dark of the app around it
    const dark = (x, y, w, h, toX, toY) => {
      const shade = g.createLinearGradient(x, y, toX, toY);
      shade.addColorStop(0, '#14051f'); shade.addColorStop(1, 'rgba(20,5,31,0)');
      g.fillStyle = shade; g.fillRect(Math.min(x, toX), y, w, h);
    };
    dark(0, 0, w * .16, h, w * .16, 0); dark(w, 0, w * .16, h, w * .84, 0); dark(0, 0, w, h * .14, 0, h * .14);

    // frame: dark edge, gold rim, a band with lamps
    const box = (grow, radius) => plate(this.left - grow * unit, this.top - grow * unit, this.cell * 5 + 2 * grow * unit, this.cell * 3 + 2 * grow * unit, radius * unit);
    g.save(); g.shadowColor = 'rgba(20,5,31,.9)'; g.shadowBlur = 14 * unit; g.shadowOffsetY = 4 * unit; g.fillStyle = INK; g.fill(box(10, 13)); g.restore();
    g.fillStyle = down(g, GOLD, this.top - 9 * unit, this.top + this.cell * 3 + 9 * unit); g.fill(box(9, 12));
    g.fillStyle = down(g, [tone(one, .1), tone(one, -.5)], this.top, this.top + this.cell * 3); g.fill(box(7, 10));
    g.fillStyle = down(g, [...GOLD].reverse(), this.top, this.top + this.cell * 3); g.fill(box(2, 4));
    const length = this.cell * 16 + 23 * unit, lamps = Math.round(length / 9.5 / unit);  // the last one meets the first
    g.lineCap = 'round'; g.setLineDash([0, length / lamps]);
    g.strokeStyle = '#8a4a10'; g.lineWidth = 3.4 * unit; g.stroke(box(4.6, 8));
    g.strokeStyle = '#fefe9c'; g.lineWidth = 2.2 * unit; g.stroke(box(4.6, 8));
    g.setLineDash([]);
  }

  // ---- turning

  spin() {
    this.wins = null;
    const now = performance.now();
    this.reels.forEach((reel, i) => Object.assign(reel, {turns: true, began: now + i * 60, from: reel.at, time: 0}));
    this.run();
  }

  // Brings a reel to rest with these three symbols; gives the milliseconds until then.
  stop(index, symbols) {
    const reel = this.reels[index];
    reel.turns = false;
    reel.from = reel.at;
    reel.to = Math.ceil(reel.at) + 4;
    symbols.forEach((symbol, row) => reel.cells[reel.to - row] = symbol);
    reel.began = performance.now();
    reel.time = 3.7 * (reel.to - reel.from) / SPEED * 1000;
    return reel.time;
  }

  symbolAt(reel, place) {
    if (!(place in reel.cells)) {
      let symbol;
      do symbol = 1 + Math.floor(Math.random() * 9); while (symbol === reel.cells[place - 1]);
      reel.cells[place] = symbol;
      delete reel.cells[place - 12];
    }
    return reel.cells[place];
  }

  move(reel, now, passed) {
    if (reel.turns) { if (now > reel.began) reel.at += SPEED * passed * Math.min(1, (now - reel.began) / 150); return true; }
    if (!reel.time) return false;
    const part = Math.min(1, (now - reel.began) / reel.time), rest = part - 1;
    reel.at = reel.from + (reel.to - reel.from) * (1 + 1.7 * rest ** 3 + .7 * rest * rest);
    if (part === 1) { reel.at = reel.to; reel.time = 0; this.onStop(this.reels.indexOf(reel)); }
    return true;
  }

  run() {
    if (this.running) return;
    this.running = true;
    let last = performance.now();
    const frame = now => {
      const passed = Math.min(.05, (now - last) / 1000);
      last = now;
      const moving = this.reels.filter(reel => this.move(reel, now, passed)).length > 0;
      if (moving) this.draw();
      const showing = this.drawShow(now, passed);
      if (moving || showing) requestAnimationFrame(frame); else this.running = false;
    };
    requestAnimationFrame(frame);
  }

  draw() {
    const g = this.canvas.reels.getContext('2d', {alpha: false}), cell = this.cell;
    this.reels.forEach((reel, i) => {
      const x = i * cell, top = Math.floor(reel.at), fast = reel.turns || (reel.time && performance.now() - reel.began < reel.time * .35);
      g.drawImage(this.column, x, 0);
      for (let place = top + 1; place >= top - 3; place--)
        g.drawImage((fast ? this.blurred : this.symbols)[this.symbolAt(reel, place)], x, Math.round((reel.at - place - (fast ? .25 : 0)) * cell));
    });
  }

  // ---- wins

  showWins(wins, lines) {  // [{line, symbol, count}]
    this.wins = wins.length ? {list: wins, lines, began: performance.now()} : null;
    this.run();
  }

  rain(count) {
    const {width, height} = this.canvas.show, unit = this.unit;
    for (let i = 0; i < count; i++)
      this.coins.push({x: width / 2, y: height * .6, dx: (Math.random() - .5) * 520 * unit, dy: -(180 + Math.random() * 330) * unit, turn: Math.random() * 6, wait: Math.random() * 1.4});
    this.run();
  }

  cellsOf(win, lines) {
    if (win.line >= 0) return lines[win.line].slice(0, win.count).map((row, reel) => [reel, row]);
    const found = [];
    this.reels.forEach((reel, i) => [0, 1, 2].forEach(row => { if (reel.cells[reel.to - row] === win.symbol) found.push([i, row]); }));
    return found;
  }

  drawShow(now, passed) {
    const {show} = this.canvas, g = show.getContext('2d');
    if (this.wins || this.coins.length || this.dirty) g.clearRect(0, 0, show.width, show.height);
    this.dirty = false;
    if (this.wins) this.drawWins(g, now);
    this.coins = this.coins.filter(coin => this.drawCoin(g, coin, passed));
    return this.dirty = Boolean(this.wins || this.coins.length);
  }

  drawWins(g, now) {
    const {list, lines, began} = this.wins, cell = this.cell, time = now - began;
    const all = time < 1100 || list.length === 1, shown = all ? list : [list[Math.floor((time - 1100) / 1200) % list.length]];
    const lit = new Map();
    for (const win of shown) for (const place of this.cellsOf(win, lines)) lit.set(place.join(), place);

    g.save(); g.translate(this.left, this.top);
    g.fillStyle = 'rgba(20,5,31,.5)'; g.fillRect(0, 0, cell * 5, cell * 3);
    for (const [reel, row] of lit.values()) g.drawImage(this.column, 0, row * cell, cell, cell, reel * cell, row * cell, cell, cell);
    g.lineJoin = g.lineCap = 'round';
    for (const win of shown) {
      if (win.line < 0) continue;
      const path = new Path2D();
      lines[win.line].forEach((row, reel) => path.lineTo((reel + .5) * cell, (row + .5) * cell));
      for (const [width, colour] of [[6, INK], [4, `hsl(${win.line * 36}, 100%, 62%)`], [1.2, '#fff']]) { g.lineWidth = width * this.unit; g.strokeStyle = colour; g.stroke(path); }
    }
    const size = cell * (1 + .07 * Math.sin(time / 130)), shift = (cell - size) / 2;
    for (const [reel, row] of lit.values())
      g.drawImage(this.symbols[this.reels[reel].cells[this.reels[reel].to - row]], reel * cell + shift, row * cell + shift, size, size);
    g.restore();
  }

  drawCoin(g, coin, passed) {
    if ((coin.wait -= passed) > 0) return true;
    const unit = this.unit;
    coin.dy += 620 * unit * passed; coin.x += coin.dx * passed; coin.y += coin.dy * passed; coin.turn += 7 * passed;
    const size = 24 * unit, width = Math.max(3 * unit, size * Math.abs(Math.cos(coin.turn)));
    g.drawImage(this.coin || (this.coin = this.makeCoin()), coin.x - width / 2, coin.y - size / 2, width, size);
    return coin.y < this.canvas.show.height + size;
  }

  makeCoin() {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = Math.ceil(48 * this.unit);
    const g = canvas.getContext('2d');
    g.scaled = canvas.width / 120;
    g.scale(g.scaled, g.scaled);
    g.fillStyle = INK; g.fill(round(60, 60, 59)); g.fillStyle = down(g, GOLD, 0, 120); g.fill(round(60, 60, 55));
    g.fillStyle = down(g, ['#ffe27a', '#e8a42a'], 10, 110); g.fill(round(60, 60, 43)); g.fillStyle = '#a8640e'; g.fill(star(5, 31, 14)); g.fillStyle = '#fff0a8'; g.fill(star(5, 31, 14, 60, 57));
    return canvas;
  }
}
