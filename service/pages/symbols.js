// The eleven symbols of a game as canvases: 0 wild, 1 to 4 the game's own, 5 to 9 of its set, 10 free spins.
// Pictures of the content network win; what is missing there is drawn here, in a square of 120 units.
'use strict';

const INK = '#22093a';
const GOLD = ['#fff6b8', '#f3c152', '#d7a82a', '#8a4a10'];

function tone(colour, by) {  // by -1 to 1: darker towards violet, lighter towards cream
  const to = by < 0 ? [34, 9, 58] : [255, 246, 214], part = Math.abs(by);
  return 'rgb(' + [1, 3, 5].map((at, i) => Math.round(parseInt(colour.substr(at, 2), 16) * (1 - part) + to[i] * part)) + ')';
}

function down(g, colours, top = 15, bottom = 105) {
  const fill = g.createLinearGradient(0, top, 0, bottom);
  colours.forEach((colour, i) => fill.addColorStop(i / (colours.length - 1), colour));
  return fill;
}

// A thing: dark outline, gold or own rim, lit face.
function body(g, path, fill, rim = true) {
  g.lineJoin = 'round';
  g.save();
  g.shadowColor = 'rgba(20,5,31,.7)'; g.shadowOffsetY = 3 * g.scaled; g.shadowBlur = 4 * g.scaled;
  g.lineWidth = rim ? 11 : 6; g.strokeStyle = INK; g.stroke(path);
  g.restore();
  if (rim) { g.lineWidth = 6; g.strokeStyle = down(g, GOLD); g.stroke(path); }
  g.fillStyle = fill; g.fill(path);
}

function gloss(g, x, y, rx, ry, turn = 0) {
  g.fillStyle = 'rgba(255,255,255,.55)';
  g.beginPath(); g.ellipse(x, y, rx, ry, turn, 0, 7); g.fill();
}

function round(x, y, r) { const p = new Path2D(); p.arc(x, y, r, 0, 7); return p; }
function star(points, outer, inner, x = 60, y = 60) {
  const p = new Path2D();
  for (let i = 0; i < points * 2; i++) {
    const a = Math.PI * (i / points - .5), r = i % 2 ? inner : outer;
    p.lineTo(x + r * Math.cos(a), y + r * Math.sin(a));
  }
  p.closePath();
  return p;
}
function plate(x, y, w, h, r) {
  const p = new Path2D();
  p.moveTo(x + r, y); p.arcTo(x + w, y, x + w, y + h, r); p.arcTo(x + w, y + h, x, y + h, r); p.arcTo(x, y + h, x, y, r); p.arcTo(x, y, x + w, y, r);
  return p;
}

function word(g, text, size, y, fill) {
  g.font = '900 ' + size + 'px "Lato Black", Lato, "DejaVu Sans", sans-serif';
  g.textAlign = 'center'; g.textBaseline = 'middle'; g.lineJoin = 'round';
  g.lineWidth = size * .26; g.strokeStyle = INK; g.strokeText(text, 60, y + size * .04);
  g.lineWidth = size * .13; g.strokeStyle = down(g, GOLD, y - size / 2, y + size / 2); g.strokeText(text, 60, y);
  g.fillStyle = fill; g.fillText(text, 60, y);
}

// A cut stone: an outline of points round the middle, a table inside it, facets between them.
function stone(g, colour, corners) {
  const at = (i, k) => { const c = corners[i % corners.length]; return [60 + c[0] * k, 60 + c[1] * k]; };
  const outline = new Path2D(), table = new Path2D();
  corners.forEach((c, i) => { outline.lineTo(...at(i, 1)); table.lineTo(...at(i, .55)); });
  outline.closePath(); table.closePath();
  body(g, outline, colour, false);
  corners.forEach((c, i) => {
    const next = corners[(i + 1) % corners.length], light = -(c[1] + next[1]) / 90 + (c[0] + next[0] < 0 ? .12 : -.08);
    g.beginPath(); g.moveTo(...at(i, 1)); g.lineTo(...at(i + 1, 1)); g.lineTo(...at(i + 1, .55)); g.lineTo(...at(i, .55)); g.closePath();
    g.fillStyle = tone(colour, Math.max(-.6, Math.min(.65, light))); g.fill();
  });
  g.fillStyle = down(g, [tone(colour, .7), colour, tone(colour, -.1)], 30, 90); g.fill(table);
  g.lineWidth = 2; g.strokeStyle = 'rgba(255,255,255,.75)'; g.stroke(table);
  g.fillStyle = '#fff'; g.fill(star(4, 13, 2.5, 84, 32));
}
const turned = (n, r, from = 0) => Array.from({length: n}, (_, i) => { const a = 2 * Math.PI * (i + from) / n - Math.PI / 2; return [r * Math.cos(a), r * Math.sin(a)]; });

function fruit(g, colour, x, y, r) {
  const shade = g.createRadialGradient(x - r * .3, y - r * .4, r * .1, x, y, r * 1.1);
  shade.addColorStop(0, tone(colour, .55)); shade.addColorStop(.45, colour); shade.addColorStop(1, tone(colour, -.45));
  body(g, round(x, y, r), shade, false);
  gloss(g, x - r * .35, y - r * .48, r * .3, r * .16, -.6);
}
function leaf(g, x, y, turn) {
  g.save(); g.translate(x, y); g.rotate(turn);
  const p = new Path2D('M0 0C8-14 26-14 36-2C26 8 10 10 0 0Z');
  g.lineWidth = 5; g.strokeStyle = INK; g.stroke(p); g.fillStyle = down(g, ['#8ff04a', '#2f8a08'], -10, 8); g.fill(p);
  g.restore();
}
function stem(g, path) { g.lineCap = 'round'; for (const [w, c] of [[9, INK], [4, '#5ab82a']]) { g.lineWidth = w; g.strokeStyle = c; g.stroke(new Path2D(path)); } }
function cherries(g) { stem(g, 'M42 74C46 46 58 30 76 22M82 78C84 54 80 36 76 22'); leaf(g, 76, 24, -.3); fruit(g, '#e2172f', 38, 82, 20); fruit(g, '#e2172f', 82, 84, 20); }

const letter = (text, colour) => g => word(g, text, text.length > 1 ? 66 : 84, 62, down(g, [tone(colour, .5), colour, tone(colour, -.3)], 28, 96));
const SETS = {
  cards: [letter('A', '#e2172f'), letter('K', '#d43afd'), letter('Q', '#ff8a1e'), letter('J', '#2b86f5'), letter('10', '#52c414')],
  gems: [
    g => stone(g, '#e2172f', turned(8, 44, .5)),
    g => stone(g, '#2b86f5', [[-24, -34], [24, -34], [44, -8], [0, 44], [-44, -8]]),
    g => stone(g, '#35b81e', [[-22, -42], [22, -42], [36, -28], [36, 28], [22, 42], [-22, 42], [-36, 28], [-36, -28]]),
    g => stone(g, '#ff8a1e', turned(6, 44)),
    g => stone(g, '#a84af5', turned(4, 48)),
  ],
  fruits: [
    cherries,
    g => { fruit(g, '#8b35e6', 60, 66, 37); leaf(g, 58, 30, -.4); },
    g => { fruit(g, '#ff8a1e', 60, 64, 38); leaf(g, 58, 28, -.3); },
    g => { g.save(); g.translate(60, 62); g.rotate(-.5); g.scale(1.25, .9); fruit(g, '#ffd21e', 0, 0, 34); g.restore(); leaf(g, 76, 30, .1); },
    g => { stem(g, 'M60 34L62 16'); for (const [x, y] of [[36, 46], [60, 42], [84, 46], [48, 65], [72, 65], [60, 86]]) fruit(g, '#52c414', x, y, 14.5); },
  ],
  classic: [
    letter('7', '#e2172f'),
    g => {
      body(g, new Path2D('M60 18C82 20 84 44 88 66C90 78 98 82 98 90L22 90C22 82 30 78 32 66C36 44 38 20 60 18Z'), down(g, GOLD), false);
      gloss(g, 46, 46, 5, 20, .2);
      body(g, round(60, 95, 9), down(g, GOLD, 86, 104), false);
    },
    g => { for (const y of [30, 60, 90]) body(g, plate(20, y - 11, 80, 22, 6), down(g, ['#b06af5', '#4a1290'], y - 11, y + 11)); for (const y of [30, 60, 90]) { g.font = '900 18px "Lato Black", Lato, sans-serif'; g.textAlign = 'center'; g.textBaseline = 'middle'; g.fillStyle = '#fff'; g.fillText('BAR', 60, y + 1); } },
    cherries,
    g => { body(g, star(5, 46, 22, 60, 64), down(g, ['#7ad0ff', '#2b86f5', '#123a9a'])); gloss(g, 48, 46, 5, 12, .5); },
  ],
};

function ownSymbol(g, game, place) {
  const colour = game.colors[place % 2];
  if (place < 2) { body(g, star(8, 50, 40), down(g, [tone(colour, .4), colour, tone(colour, -.4)])); g.fillStyle = down(g, GOLD, 30, 90); g.fill(star(5, 27, 12, 60, 62)); return; }
  body(g, round(60, 60, 44), down(g, [tone(colour, .5), colour, tone(colour, -.4)]));
  g.lineWidth = 3; g.strokeStyle = 'rgba(255,255,255,.5)'; g.stroke(round(60, 60, 33));
  g.fillStyle = down(g, GOLD, 35, 85); g.fill(place === 2 ? star(4, 28, 11) : star(6, 24, 12));
}

function wild(g) {
  body(g, plate(8, 24, 104, 72, 14), down(g, ['#ff6ad0', '#d43afd', '#5b1a9a'], 24, 96));
  g.fillStyle = 'rgba(255,255,255,.22)'; g.fill(plate(14, 29, 92, 26, 9));
  word(g, 'WILD', 37, 61, down(g, ['#fff', '#fefe9c', '#f3c152'], 42, 80));
}

function freeSpins(g) {
  body(g, star(14, 55, 47), down(g, ['#a4ee5a', '#3fae12', '#1c6a06']));
  g.lineWidth = 2.5; g.strokeStyle = 'rgba(254,254,156,.8)'; g.stroke(round(60, 60, 40));
  word(g, 'FREE', 28, 47, '#fff');
  word(g, 'SPINS', 24, 73, '#fefe9c');
}

function picture(address) {
  return new Promise(done => { const image = new Image(); image.onload = () => done(image); image.onerror = () => done(null); image.src = address; });
}

const NAMES = {
  cards: ['a', 'k', 'q', 'j', '10'],
  gems: ['ruby', 'sapphire', 'emerald', 'topaz', 'amethyst'],
  fruits: ['cherry', 'plum', 'orange', 'lemon', 'melon'],
  classic: ['seven', 'bell', 'bar3', 'bar2', 'bar'],
};

async function makeSymbols(game, size) {
  const names = ['symbols/special/wild', ...[1, 2, 3, 4].map(i => `games-live/${game.slug}/symbol${i}`), ...NAMES[game.symbols].map(name => `symbols/${game.symbols}/${name}`), 'symbols/special/freespin'];
  const pictures = await Promise.all(names.map(name => picture(`/production/${name}@2x.png`)));
  return names.map((name, i) => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = size;
    const g = canvas.getContext('2d');
    if (pictures[i]) { g.drawImage(pictures[i], 0, 0, size, size); return canvas; }
    g.scaled = size / 120;
    g.scale(g.scaled, g.scaled);
    if (i === 0) wild(g);
    else if (i <= 4) ownSymbol(g, game, i - 1);
    else if (i <= 9) (SETS[game.symbols] || SETS.cards)[i - 5](g);
    else freeSpins(g);
    return canvas;
  });
}
