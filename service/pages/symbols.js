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

// A thing: dark outline, gold rim, lit face.
function body(g, path, fill) {
  g.lineJoin = 'round';
  g.save();
  g.shadowColor = 'rgba(20,5,31,.7)'; g.shadowOffsetY = 3 * g.scaled; g.shadowBlur = 4 * g.scaled;
  g.lineWidth = 11; g.strokeStyle = INK; g.stroke(path);
  g.restore();
  g.lineWidth = 6; g.strokeStyle = down(g, GOLD); g.stroke(path);
  g.fillStyle = fill; g.fill(path);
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

const LETTERS = [['A', '#e2172f'], ['K', '#d43afd'], ['Q', '#ff8a1e'], ['J', '#2b86f5'], ['10', '#52c414']];
function letter(g, [text, colour]) {
  word(g, text, text.length > 1 ? 66 : 84, 62, down(g, [tone(colour, .5), colour, tone(colour, -.3)], 28, 96));
}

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
  const density = size > 240 ? '@4x' : '@2x', pictures = await Promise.all(names.map(name => picture(`/production/${name}${density}.png`)));
  return names.map((name, i) => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = size;
    const g = canvas.getContext('2d');
    if (pictures[i]) { g.drawImage(pictures[i], 0, 0, size, size); return canvas; }
    g.scaled = size / 120;
    g.scale(g.scaled, g.scaled);
    if (i === 0) wild(g);
    else if (i <= 4) ownSymbol(g, game, i - 1);
    else if (i <= 9) letter(g, LETTERS[i - 5]);
    else freeSpins(g);
    return canvas;
  });
}
