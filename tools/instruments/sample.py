"""From a note of the sound font to a sample of the game: tuned, trimmed, ended or looped, and as loud as all others."""
import wave as wav_file
from dataclasses import dataclass
from tempfile import NamedTemporaryFile

import numpy as np

import font
import shaping
from incremental import Fault
from measure import loudness
from programs import RATE, sox

LEVEL = -20       # decibels in the loudest tenth of a second: eight tracks together then stay below the mixer's limiter
CEILING = 0.45    # of a single note's peak
IN_TUNE = 0.5     # cents
HEARD = slice(int(0.05 * RATE), int(0.45 * RATE))  # what gives a note its pitch: after the attack, about a beat long
PARTIALS = 4      # the ear goes by the lowest; a stiff string's higher ones lie far too high


@dataclass
class Sound:
    """The fields of "sound" in an instrument's file; its README explains them."""
    key: int
    program: int = 0
    bank: int = 0
    velocity: int = 96
    seconds: float = 3
    decay: float = 0
    gain: float = 0
    cents: float = 0
    isTuned: bool = False


def write(path, fields, is_looping):
    try:
        sound = Sound(**fields)
    except TypeError as error:
        raise Fault(f'"sound": {error}') from None
    wave = _tuned(sound, is_looping) if sound.isTuned else _shaped(sound, is_looping, sound.cents)
    with NamedTemporaryFile(suffix=".wav") as finished:
        _write_at_level(finished.name, wave, LEVEL + sound.gain)
        sox(finished.name, path)


def _shaped(sound, is_looping, cents=0.0):
    wave = font.play(sound.bank, sound.program, sound.key, sound.velocity, sound.seconds + 0.2, cents)
    wave = shaping.heard_on_a_tablet(shaping.without_rumble(wave))
    wave = shaping.from_attack(wave)[:int(sound.seconds * RATE)]
    return shaping.looped(wave) if is_looping else shaping.dying_away(wave, sound.decay)


def _tuned(sound, is_looping):
    cents = 0.0
    for attempt in range(12):
        wave = _shaped(sound, is_looping, cents)
        sharp = _cents_above(wave[HEARD], 440 * 2 ** ((sound.key - 69) / 12))
        if abs(sharp) <= IN_TUNE + 0.1 * attempt:  # FluidSynth tunes in whole cents, so the last half may not be had
            return wave
        cents -= sharp * (0.6 if attempt else 1)
    raise Fault(f"can't be tuned, {sharp:.1f} cents remain: take a steadier program")


def _cents_above(wave, hertz):
    """How far the lowest partials lie from where they belong, each counted by its power."""
    period = RATE / hertz
    window = np.hanning(round(max(4 * period, RATE / 100)))
    hop = round(max(period, RATE / 1000))
    stretches = np.lib.stride_tricks.sliding_window_view(wave, len(window))[::hop]
    total = weighted = 0
    for partial in range(1, PARTIALS + 1):
        step = 2 * np.pi * partial / period
        course = np.einsum("ij,j->i", stretches, window * np.exp(-1j * step * np.arange(len(window))))
        turn = np.sum(course[1:] * course[:-1].conj()) * np.exp(-1j * step * hop)
        total += abs(turn)
        weighted += abs(turn) * 1200 * np.log2(1 + np.angle(turn) / (step * hop))
    return weighted / total


def _write_at_level(path, wave, level):
    gain = 0.25 / np.abs(wave).max()
    for _ in range(10):
        _write(path, shaping.below(wave[:HEARD.stop] * gain, CEILING))  # few notes last longer
        missing = level - loudness(path, "effect")
        if abs(missing) < 0.1:
            return _write(path, shaping.below(wave * gain, CEILING))
        gain *= 10 ** (missing / 20)
    raise Fault(f"stays {missing:.1f} dB too quiet: it is little more than a click")


def _write(path, wave):
    with wav_file.open(path, "wb") as file:
        file.setparams((1, 2, RATE, 0, "NONE", ""))
        file.writeframes(np.round(wave * 32767).astype("<i2").tobytes())
