"""A small synthesiser for the effects of sounds.py.

A sound is a list of layers, each a Tone or a Noise that starts at `at` and lasts `length` seconds.
Pitches and bands are paths: "G5 C6" glides from the first to the last, evenly.
"""
import array
import math
import random
import wave
from typing import NamedTuple

from programs import RATE


class Tone(NamedTuple):
    """A note. `wobble` is the depth of its vibrato in semitones, `speed` how often it comes a second."""
    at: float
    length: float
    pitch: str
    volume: float = 1
    attack: float = .004
    fall: float = 2
    overtones: tuple = (1, .15, .04)
    wobble: float = 0
    speed: float = 6

    def play(self, _rng):
        phase = 0
        for i in range(int(self.length * RATE)):
            t = i / RATE
            bend = 2 ** (self.wobble / 12 * math.sin(2 * math.pi * self.speed * t))
            phase += 2 * math.pi * path(self.pitch, t / self.length) * bend / RATE
            ring = sum(part * math.sin(n * phase) for n, part in enumerate(self.overtones, 1))
            yield self.volume * envelope(t, self.length, self.attack, self.fall) * ring


class Noise(NamedTuple):
    """Rustle, splash or breath: noise around `band`; a small `width` makes it whistle."""
    at: float
    length: float
    band: str
    volume: float = 1
    attack: float = .002
    fall: float = 2
    width: float = .7

    def play(self, rng):
        low, middle = [0, 0], [0, 0]
        for i in range(int(self.length * RATE)):
            t = i / RATE
            f = 2 * math.sin(math.pi * path(self.band, t / self.length) / RATE)
            sound = rng.uniform(-1, 1)
            for stage in 0, 1:  # twice through the same filter, so that no hiss is left
                low[stage] += f * middle[stage]
                middle[stage] += f * (sound - low[stage] - self.width * middle[stage])
                sound = self.width * middle[stage]
            yield 2 * self.volume * envelope(t, self.length, self.attack, self.fall) * sound


def path(text, x):
    """Where a path of notes or Hertz stands at x, from 0 to 1; it bends softly at every stop."""
    stops = [hertz(stop) for stop in text.split()]
    if len(stops) == 1:
        return stops[0]
    place = x * (len(stops) - 1)
    i = min(int(place), len(stops) - 2)
    part = place - i
    return stops[i] * (stops[i + 1] / stops[i]) ** (part * part * (3 - 2 * part))


def hertz(stop):
    if stop[0].isdigit():
        return float(stop)
    step = dict(C=0, D=2, E=4, F=5, G=7, A=9, B=11)[stop[0]]
    return 440 * 2 ** ((step - 9) / 12 + int(stop[1:]) - 4)


def envelope(t, length, attack, fall):
    """Up within `attack` seconds, then down to nothing: a high `fall` plucks, a low one sings."""
    return min(t / attack, 1) * (1 - t / length) ** fall


def write(wav, name, layers):
    rng = random.Random(name)  # the same sound on every machine
    mix = []
    for layer in layers:
        for i, sample in enumerate(layer.play(rng), int(layer.at * RATE)):
            if i >= len(mix):
                mix.extend([0] * (i - len(mix) + RATE // 10))
            mix[i] += sample
    top = max(map(abs, mix))
    with wave.open(str(wav), "wb") as file:
        file.setparams((1, 2, RATE, 0, "NONE", ""))
        file.writeframes(array.array("h", (int(sample / top * 30000) for sample in mix)).tobytes())
