"""What the sounds are played with. An instrument takes a pitch in Hz and gives samples, loudest about 1."""
import math
from array import array
from itertools import accumulate, islice, repeat
from operator import add, attrgetter, mul

RATE = 44100
imaginary = attrgetter("imag")


def line(seconds, *points):
    """A curve through evenly spaced points, one value for each sample."""
    n = int(seconds * RATE)
    curve = []
    for i, (a, b) in enumerate(zip(points, points[1:])):
        part = n * (i + 1) // (len(points) - 1) - len(curve)
        step = (b - a) / max(part, 1)
        curve += [a + step * k for k in range(part)]
    return curve


def layered(*layers):
    longest = max(map(len, layers))
    total = [0.0] * longest
    for layer in layers:
        total[: len(layer)] = map(add, total, layer)
    return total


def times(factor, samples):
    return [factor * x for x in samples]


def ring(freq, decay, strength=1.0):
    """A struck tone; after `decay` seconds it is gone."""
    if freq > 0.45 * RATE:
        return [0.0]
    turn = math.e ** (complex(-6.9 / decay, 2 * math.pi * freq) / RATE)
    samples = list(map(imaginary, accumulate(repeat(turn, int(decay * RATE)), mul, initial=complex(strength))))
    attack = min(60, len(samples))
    samples[:attack] = [x * i / attack for i, x in enumerate(samples[:attack])]
    return samples


def struck(freq, *partials):
    """Partials are (ratio to the pitch, decay, strength)."""
    return layered(*[ring(freq * ratio, decay, strength) for ratio, decay, strength in partials])


def noise(seconds, rng):
    values = array("h", rng.randbytes(2 * int(seconds * RATE)))
    return [x / 32768 for x in values]


def swept(samples, freqs, q=1.0, low=False):
    """Lets through a band around frequencies that may move, or all below them."""
    out = []
    s1 = s2 = 0.0
    k = 1 / q
    for start in range(0, len(samples), 64):
        g = math.tan(math.pi * min(freqs[min(start, len(freqs) - 1)], 0.45 * RATE) / RATE)
        a1 = 1 / (1 + g * (g + k))
        a2 = g * a1
        for x in samples[start : start + 64]:
            band = a1 * s1 + a2 * (x - s2)
            below = s2 + g * band
            s1 = 2 * band - s1
            s2 = 2 * below - s2
            out.append(below if low else k * band)
    return out


def shaped(samples, *points):
    return list(map(mul, samples, line(len(samples) / RATE, *points)))


def phases(freqs):
    return accumulate([2 * math.pi * f / RATE for f in freqs])


def burst(seconds, freq, rng, q=1.0):
    """A short hiss that dies away at once."""
    hiss = swept(noise(seconds, rng), [freq], q)
    return list(map(mul, hiss, islice(accumulate(repeat(math.exp(-6 / (seconds * RATE))), mul, initial=1.5), len(hiss))))


# Struck and plucked


def bell(freq, rng, hold=1.4):
    return struck(freq, (1, hold, 0.7), (2, hold * 0.6, 0.22), (3, hold * 0.35, 0.1), (4.2, hold * 0.15, 0.08))


def chime(freq, rng, hold=1.0):
    return struck(freq, (1, hold, 0.75), (1.003, hold, 0.1), (2.76, hold * 0.25, 0.18), (5.4, hold * 0.08, 0.08))


def crystal(freq, rng, hold=0.9):
    return struck(freq, (1, hold, 0.5), (1.004, hold * 0.9, 0.3), (2, hold * 0.6, 0.25), (3.01, hold * 0.4, 0.12), (4, 0.1, 0.1))


def coin(freq, rng, hold=0.28):
    tone = struck(freq, (1, hold, 0.5), (1.5, hold * 0.8, 0.3), (2.01, hold * 0.6, 0.3), (4.04, hold * 0.5, 0.22), (5.42, hold * 0.35, 0.15))
    return layered(tone, times(0.35, burst(0.008, 5000, rng)))


def chip(freq, rng, hold=0.05):
    freq *= rng.uniform(0.94, 1.06)
    tone = struck(freq, (1, hold, 0.7), (1.62, hold * 0.7, 0.5), (2.45, hold * 0.5, 0.3))
    return layered(tone, times(0.7, burst(0.014, 2600, rng)))


def wood(freq, rng, hold=0.07):
    return layered(struck(freq, (1, hold, 0.9), (2.7, hold * 0.4, 0.3)), times(0.3, burst(0.006, 3000, rng)))


def click(freq, rng, hold=0.035):
    return layered(struck(freq, (1, hold, 0.8), (2.3, hold * 0.4, 0.25)), times(0.4, burst(0.005, 2500, rng, 0.7)))


def pluck(freq, rng, hold=1.0):
    """A string: a wave that runs round and loses its edges."""
    period = int(RATE / freq)
    wave = swept(noise(period / RATE, rng), [min(freq * 8, 9000)], 0.7, low=True)
    keep = 0.5 * 0.001 ** (1 / (freq * hold))
    while_ringing = list(wave)
    previous = 0.0
    for _ in range(int(hold * RATE) // period):
        following = []
        for x in wave:
            following.append(keep * (x + previous))
            previous = x
        wave = following
        while_ringing += wave
    return shaped(times(1.6, while_ringing), 1, 0.7, 0.4, 0.15, 0)


def drum(freq, rng, hold=0.5):
    body = line(hold, freq * 2.2, freq * 1.15, freq, freq * 0.97, freq * 0.95)
    tone = [math.sin(p) for p in phases(body)]
    return layered(shaped(tone, 1, 0.5, 0.2, 0.07, 0), times(0.25, burst(0.03, 1500, rng)))


def snare(freq, rng, hold=0.14):
    return layered(times(0.8, burst(hold, freq * 8, rng, 0.6)), ring(freq, hold * 0.7, 0.5))


def cymbal(freq, rng, hold=1.0):
    return burst(hold, freq * 4, rng, 0.8)


def shaker(freq, rng, hold=0.06):
    return shaped(swept(noise(hold, rng), [freq * 6], 1.2), 0, 1, 0.3, 0)


def sleigh(freq, rng, hold=0.22):
    """A handful of tiny bells that do not ring quite together."""
    little = []
    for _ in range(7):
        late = [0.0] * int(rng.uniform(0, 0.03) * RATE)
        little.append(late + ring(freq * rng.choice((1, 1.19, 1.34, 1.5, 1.68, 2)) * rng.uniform(0.99, 1.01), hold, 0.25))
    return layered(*little)


# Blown and bowed


def sung(freqs, brightness, *envelope):
    """A tone whose overtones grow with its loudness, as in brass."""
    loud = line(len(freqs) / RATE, *envelope)
    return [e * math.sin(p + brightness * e * math.sin(p)) for p, e in zip(phases(freqs), loud)]


def brass(freq, rng, hold=0.5):
    def player(tune):
        return sung(line(hold, freq * tune * 0.985, *[freq * tune] * 9), 1.9, 0, 0.95, 1, 0.85, 0.85, 0.8, 0.75, 0.7, 0.55, 0.3, 0)

    return times(0.5, layered(player(0.998), player(1.003)))


def flute(freq, rng, hold=0.4):
    trembling = [freq * (1 + 0.006 * math.sin(i * 35 / RATE)) for i in range(int(hold * RATE))]
    tone = sung(trembling, 0.35, 0, 0.9, 1, 0.95, 0.9, 0.85, 0.8, 0.5, 0)
    return layered(tone, times(0.12, shaped(swept(noise(hold, rng), [freq * 2], 3), 1, 0.6, 0.4, 0)))


def strings(freq, rng, hold=1.0, to=None):
    players = [sung(line(hold, freq * tune, (to or freq) * tune), 0.9, 0, 0.6, 1, 1, 0.8, 0.4, 0) for tune in (0.996, 1, 1.005)]
    return times(0.38, layered(*players))


def horn(freq, rng, hold=0.5):
    """A toy horn: one buzzing reed."""
    return times(0.8, swept(sung(line(hold, freq * 0.93, *[freq] * 8), 3, 0, 1, 0.95, 0.9, 0.9, 0.85, 0.7, 0), [freq * 3], 0.7, low=True))


def blowout(freq, rng, hold=0.5):
    """A party horn that unrolls and falls back."""
    reed = sung(line(hold, freq * 0.6, freq * 0.95, freq, freq * 1.02, freq, freq * 0.7), 3.2, 0, 0.8, 1, 1, 0.8, 0)
    return times(0.8, swept(reed, [freq * 4], 0.8, low=True))


VOWELS = {"a": ((800, 1), (1250, 0.5), (2800, 0.16)), "o": ((470, 1), (850, 0.45), (2700, 0.08)), "u": ((370, 1), (900, 0.2), (2600, 0.06))}


def voice(freqs, vowel, rng, *envelope):
    trembling = [f * (1 + 0.012 * math.sin(i * 34 / RATE)) for i, f in enumerate(freqs)]
    throat = [(p / math.pi) % 2 - 1 for p in phases(trembling)]
    breath = noise(len(throat) / RATE, rng)
    source = [t + 0.12 * b for t, b in zip(throat, breath)]
    return shaped(layered(*[times(gain, swept(source, [freq], 6)) for freq, gain in VOWELS[vowel]]), *envelope)


def cheer(freq, rng, hold=1.2):
    tune = rng.uniform(0.97, 1.03)
    glide = line(hold, *[freq * tune * step for step in (0.62, 0.85, 1, 1.04, 1, 0.93, 0.8)])
    return times(1.4, voice(glide, "u" if rng.random() < 0.4 else "a", rng, 0, 0.8, 1, 1, 0.9, 0.6, 0.2, 0))


def laugh(freq, rng, hold=0.17):
    return times(1.4, voice(line(hold, freq * 1.1, freq, freq * 0.85), "a", rng, 0, 1, 0.6, 0.1, 0))


# Air, sparks and other noises


def whoosh(freq, rng, hold=0.4, to=None):
    end = to or freq
    path = line(hold, freq, (freq * end) ** 0.5 * 1.3, end)
    return times(2.2, shaped(swept(noise(hold, rng), path, 1.8), 0, 0.25, 0.8, 1, 0.5, 0.15, 0))


def swell(freq, rng, hold=0.5, to=None):
    """Air that grows until it stops."""
    return times(2.2, shaped(swept(noise(hold, rng), line(hold, freq, to or freq * 3), 1.5), 0, 0.08, 0.25, 0.6, 1, 0))


def wind(freq, rng, hold=2.0):
    path = line(hold, *[freq * rng.uniform(0.6, 1.5) for _ in range(int(hold * 3) + 2)])
    return times(2.5, shaped(swept(noise(hold, rng), path, 7), 0, 0.8, 1, 0.6, 0.9, 0.5, 0))


def whirr(freq, rng, hold=2.0):
    """Steady air. Two of them, each starting in the middle of the other, go on without a seam."""
    return times(1.5, shaped(swept(noise(hold, rng), [freq], 1.5), 0, 0.38, 0.7, 0.92, 1, 0.92, 0.7, 0.38, 0))


def pop(freq, rng, hold=0.09):
    return shaped([math.sin(p) for p in phases(line(hold, freq * 0.55, freq, freq * 1.35))], 0, 1, 0.8, 0.35, 0.1, 0)


def boing(freq, rng, hold=0.4):
    spring = [freq * (1 + 0.35 * math.sin(i * 75 / RATE) * math.exp(-i / (0.12 * RATE))) for i in range(int(hold * RATE))]
    return sung(spring, 1.2, 0, 1, 0.7, 0.45, 0.25, 0.1, 0)


def slide(freq, rng, hold=1.0, to=None):
    """A tone that glides, as a rocket's whistle or a bird's call."""
    return shaped([math.sin(p) + 0.15 * math.sin(2 * p) for p in phases(line(hold, freq, to or freq))], 0, 0.7, 0.9, 0.9, 0.7, 0)


def bang(freq, rng, hold=0.8):
    """A firework far enough away to be pleasant."""
    thunder = swept(noise(hold, rng), line(hold, freq * 14, freq * 4, freq * 2.5, freq * 2), 0.7, low=True)
    return layered(times(2, shaped(thunder, 1, 0.45, 0.2, 0.1, 0.04, 0)), drum(freq, rng, hold * 0.7))


def spark(freq, rng, hold=0.02):
    return times(rng.uniform(0.3, 1), burst(hold, freq * rng.uniform(0.6, 1.6), rng, 1.5))


def scratch(freq, rng, hold=0.18):
    """A coin's edge over foil: hiss in quick, uneven grains."""
    hiss = swept(noise(hold, rng), line(hold, freq, freq * 1.4), 1.2)
    grains = line(hold, *[rng.uniform(0.25, 1) for _ in range(int(hold * 160))])
    return times(1.8, shaped(list(map(mul, hiss, grains)), 0, 0.9, 1, 0.8, 0))


def creak(freq, rng, hold=0.8):
    """Old wood that sticks and slips."""
    samples = [0.0] * int(hold * RATE)
    at = 0.0
    while at < hold - 0.04:
        knock = ring(freq * rng.uniform(0.97, 1.03) * (1 + 0.25 * at / hold), 0.03, rng.uniform(0.5, 1))
        start = int(at * RATE)
        samples[start : start + len(knock)] = map(add, samples[start:], knock)
        at += rng.uniform(0.9, 1.1) * (0.011 + 0.02 * abs(at / hold - 0.4))
    return shaped(samples, 0, 0.8, 1, 0.7, 0)
