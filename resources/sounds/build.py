#!/usr/bin/env -S python3 -B
"""Plays the scores in sounds.txt and writes each sound as an mp3 file: build.py OUTDIR

Only what changed since the last time is made anew. Needs sox with mp3 support.
"""
import hashlib
import inspect
import json
import math
import os
import random
import re
import struct
import subprocess
import sys
from array import array
from itertools import takewhile
from multiprocessing import Pool
from operator import add
from pathlib import Path

import instruments
from instruments import RATE

HERE = Path(__file__).parent
STORE = Path(os.environ.get("XDG_CACHE_HOME") or Path.home() / ".cache") / "casino-sounds"
FRAME = 1152  # samples in an mp3 frame
FRAME_BYTES = 144 * 96000 // RATE
CODEC_DELAY = 576  # samples that the encoder puts in front
CEILING = 10 ** (-4 / 20)  # the codec adds up to a decibel or two
LOUDNESS = 0.34  # of the loudest twentieth of a second


# Reading the scores


def variant(text, index, count):
    """Picks this sound's word where a score gives one for each: A|B|C"""

    def pick(match):
        words = match[0].split("|")
        if len(words) != count:
            sys.exit(f"{match[0]} needs {count} values")
        return words[index]

    return re.sub(r"[^\s=]+(\|[^\s|]+)+", pick, text)


def scores(text):
    """Gives file name → score, where a score is its own text."""
    found = {}
    folder = ""
    text = re.sub(r"^#.*\n", "", text, flags=re.M)
    for head, notes in re.findall(r"^(\S.*)\n((?: .*\n)*)", text, re.M):
        if head[0] == "[":
            folder = head.strip("[]")
            continue
        words = head.split()
        names = list(takewhile(lambda word: not re.fullmatch(r"[\d.]+", word), words))
        for i, name in enumerate(names):
            found[f"{folder}/{name}.mp3"] = variant(" ".join(words[len(names) :]) + "\n" + notes, i, len(names))
    return found


def options(words):
    return dict(word.split("=") for word in words)


def pitch(name):
    """A note such as F#5, or plain Hertz."""
    note = re.fullmatch(r"([A-G])(#?)(\d)", name)
    if not note:
        return float(name)
    step = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[note[1]] + len(note[2])
    return 440 * 2 ** (int(note[3]) - 4 + step / 12)


def along(value, part):
    """A number, or the place between two: 0.2..1"""
    first, _, last = value.partition("..")
    return float(first) + part * (float(last or first) - float(first))


def strokes(words, rng):
    """One line of a score → (time, instrument, pitch, volume, how) for each note in it."""
    start, name, *words = words
    tones = [w for w in words if "=" not in w]
    how = options(w for w in words if "=" in w)
    volume, step = how.pop("vol", "1"), float(how.pop("step", 0.1))
    over, rain, run = float(how.pop("over", 1)), int(how.pop("rain", 0)), int(how.pop("run", 0))
    slowing = float(how.pop("slowing", 1))
    play = getattr(instruments, name)
    if rain:
        beats = [(rng.random(), rng.choice(tones)) for _ in range(rain)]
    elif run:
        beats = [(1 - (1 - i / run) ** (1 / slowing), tones[i * len(tones) // run]) for i in range(run)]
    else:
        over = step * len(tones)
        beats = [(i / len(tones), tone) for i, tone in enumerate(tones)]
    for part, chord in beats:
        for tone in chord.split("+"):
            if tone != "-":
                detail = {key: pitch(v) if key == "to" else along(v, part) for key, v in how.items()}
                yield float(start) + part * over, play, pitch(tone), along(volume, part), detail


# Making the sound


def played(notes, length, loop, rng):
    """Mixes all notes. What rings on past the end of a loop sounds at its start."""
    mix = [0.0] * length
    for notation in notes:
        for time, play, tone, volume, how in strokes(notation.split(), rng):
            samples = [volume * x for x in play(tone, rng, **how)]
            at = int(time * RATE)
            while samples and (loop or at < length):
                at %= length
                fitting = samples[: length - at]
                mix[at : at + len(fitting)] = map(add, mix[at : at + len(fitting)], fitting)
                samples = samples[len(fitting) :]
                at += len(fitting)
    return mix


def sox(samples, *effects, output=("-t", "f32", "-")):
    command = ["sox", "-V1", "-D", "-t", "f32", "-r", str(RATE), "-c", "1", "-", *output, *effects]
    return subprocess.run(command, input=array("f", samples).tobytes(), stdout=subprocess.PIPE, check=True).stdout


def in_room(samples, room):
    reverb = ["reverb", room, "60", room, "100", "0"] if room != "0" else []
    return array("f", sox(samples, "highpass", "40", "treble", "-5", "7000", *reverb))


def levelled(samples, level):
    """As loud as the other sounds, to an ear and through a phone's small loudspeaker, which both care
    little for the bass. The highest peaks are rounded off."""
    window = RATE // 20
    heard = array("f", sox(samples, "highpass", "250", "treble", "3", "2000"))
    loudest = max(sum(x * x for x in heard[i : i + window]) for i in range(0, len(heard), window // 2)) / window
    peak = max(map(abs, samples))
    volume = 10 ** (float(level) / 20)
    gain = min(LOUDNESS / math.sqrt(loudest), 1.15 * CEILING / peak)

    def rounded(x):
        over = abs(x) - 0.7
        return x if over <= 0 else math.copysign(0.7 + 0.3 * math.tanh(over / 0.3), x)

    return [CEILING * volume * rounded(x * gain / CEILING) for x in samples]


def faded(samples):
    """Begins and ends in silence. The few quiet milliseconds in front keep the codec from smearing a hit."""
    samples = ([0.0] * 300 + samples)[: len(samples)]
    end = min(len(samples) // 4, RATE // 2)
    for i in range(end):
        samples[-1 - i] *= math.sin(math.pi / 2 * i / end)
    return samples


def mp3(samples, lead, length):
    """Encodes, and notes in a first frame which samples to play. Players then skip the codec's
    own silence, so that a click is heard at once and a loop has no gap."""
    sound = sox(samples + [0.0] * FRAME, output=("-t", "mp3", "-C", "96", "-"))
    frames = count_frames(sound)
    start = CODEC_DELAY + lead
    rest = frames * FRAME - start - length
    header = bytes([*sound[:2], sound[2] & ~2, sound[3]])
    note = struct.pack(">17x4sIII9s12x", b"Info", 3, frames, len(sound) + FRAME_BYTES, b"LAME3.100")
    note += (start << 12 | rest).to_bytes(3, "big")
    return (header + note).ljust(FRAME_BYTES, b"\0") + sound


def count_frames(sound):
    at = frames = 0
    while at < len(sound):
        frames += 1
        at += FRAME_BYTES + (sound[at + 2] >> 1 & 1)
    return frames


def make(job):
    """Writes one sound, or takes it from another work tree that has made the same one."""
    path, score, digest = job
    path.parent.mkdir(parents=True, exist_ok=True)
    kept = STORE / f"{digest}.mp3"
    if not kept.exists():
        kept.parent.mkdir(parents=True, exist_ok=True)
        half = kept.with_suffix(f".{os.getpid()}")
        half.write_bytes(rendered(path.name, score))
        half.replace(kept)
    path.write_bytes(kept.read_bytes())


def rendered(name, score):
    head, *notes = score.strip().split("\n")
    seconds, *words = head.split()
    how = options(w for w in words if "=" in w)
    loop = "loop" in words
    length = round(float(seconds) * RATE)
    samples = played(notes, length, loop, random.Random(name))
    samples = in_room(samples * 3 if loop else samples, how.get("room", "0"))
    if loop:
        samples = levelled(samples[length : 2 * length], how.get("level", 0))
        return mp3(samples[-FRAME:] + samples + samples[:FRAME], FRAME, length)
    return mp3(faded(levelled(samples[:length], how.get("level", 0))), 0, length)


def main(outdir):
    tools = inspect.getsource(instruments) + Path(__file__).read_text("utf-8")
    wanted = scores((HERE / "sounds.txt").read_text("utf-8"))
    digests = {name: hashlib.sha256((tools + name + score).encode()).hexdigest() for name, score in wanted.items()}
    record = outdir / ".made.json"
    made = json.loads(record.read_text()) if record.exists() else {}
    for name in made.keys() - wanted.keys():
        (outdir / name).unlink(missing_ok=True)

    changed = [name for name in wanted if made.get(name) != digests[name] or not (outdir / name).exists()]
    jobs = [(outdir / name, wanted[name], digests[name]) for name in changed]
    jobs.sort(key=lambda job: -float(job[1].split()[0]))  # the longest first
    with Pool(len(os.sched_getaffinity(0))) as pool:
        for _ in pool.imap_unordered(make, jobs):
            pass
    outdir.mkdir(parents=True, exist_ok=True)
    record.write_text(json.dumps(digests, indent=1))


if __name__ == "__main__":
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    main(Path(sys.argv[1]))
