"""What is done to a wave between the sound font and the game. Each function answers a new one."""
import numpy as np

from incremental import Fault
from programs import RATE

LOOP_START = 0.5157 * RATE  # frames; NotePlay goes back to here
SUSTAIN = RATE // 4         # from this frame on a looping note keeps its level
JOIN = RATE // 4            # frames over which a loop's end turns into what lies before its start
INAUDIBLE = 10 ** (-54 / 20)  # of the peak
SMALL_SPEAKER = 400           # hertz: a tablet gives little of what lies below
HISS = 2000                   # hertz: a low note has little but noise above
OVERTONES = 10 ** (-12 / 20)  # of the whole sound, where that takes no more than the following
MOST_LIFT = 10 ** (5 / 20)    # of each of four filters in a row


def without_rumble(wave):
    """Takes out what lies below 15 Hz: an offset would thump whenever a note is cut."""
    return _filtered(wave, 15, lambda f: f / (1 + f))


def heard_on_a_tablet(wave):
    """Lifts the overtones of a low sound until the ear can follow them alone: a small loudspeaker gives no more."""
    def lifted(wave, lift):
        def shelf(f):
            return ((1 + lift * f) / (1 + f)) ** 4
        return _filtered(wave, SMALL_SPEAKER, lambda f: shelf(f) / shelf(f * SMALL_SPEAKER / HISS))

    def share(wave):
        return np.std(_filtered(wave, SMALL_SPEAKER, lambda f: (f / (1 + f)) ** 2)) / np.std(wave)

    lift, beginning = 1, wave[:RATE // 2]
    while lift < MOST_LIFT and (heard := share(lifted(beginning, lift))) < 0.95 * OVERTONES:
        lift = min(lift * (OVERTONES / heard) ** 0.25, MOST_LIFT)
    return lifted(wave, lift) if lift > 1 else wave


def from_attack(wave):
    """Begins a third of a millisecond before the attack, so that a note is heard on its beat."""
    lead = RATE // 3000
    attack = np.argmax(np.abs(wave) > 0.03 * np.abs(wave).max())
    wave = wave[max(attack - lead, 0):].copy()
    wave[:lead] *= np.arange(1, lead + 1) / lead
    return wave[np.argmax(np.abs(wave) > 0.002 * np.abs(wave).max()):]


def dying_away(wave, decay):
    """Falls by `decay` more decibels a second, ends where it can't be heard, and reaches silence over its last third."""
    wave = wave * 10 ** (-decay / 20 * np.arange(len(wave)) / RATE)
    wave = wave[:np.flatnonzero(np.abs(wave) > INAUDIBLE * np.abs(wave).max())[-1]]
    tail = len(wave) // 3
    wave[-tail:] *= np.cos(np.linspace(0, np.pi / 2, tail)) ** 2
    return wave


def looped(wave):
    """Holds its level, and ends just as it sounds before the loop's start."""
    if len(wave) < LOOP_START + 1.5 * RATE:
        raise Fault('a loop needs "seconds" of 2.1 at least, to outlast a late frame')
    wave = _sustained(wave)
    before = _between_frames(wave, LOOP_START % 1)[int(LOOP_START) - JOIN:int(LOOP_START)]
    end = _most_like(wave, before, len(wave) - RATE // 2)
    return np.concatenate([wave[:end - JOIN], _crossfaded(wave[end - JOIN:end], before)])


def below(wave, ceiling):
    """Rounds off the peaks that come near the ceiling."""
    knee = 0.7 * ceiling
    over = np.maximum(np.abs(wave) - knee, 0)
    return wave - np.sign(wave) * (over - (ceiling - knee) * np.tanh(over / (ceiling - knee)))


def _filtered(wave, hertz, response):
    """`response` gets the frequencies, as imaginary multiples of `hertz`."""
    size = 1 << (len(wave) + RATE // 4).bit_length()
    gain = response(1j * np.fft.rfftfreq(size, hertz / RATE))
    return np.fft.irfft(np.fft.rfft(wave, size) * gain, size)[:len(wave)]


def _sustained(wave):
    level = _level(wave, RATE // 6)
    held = 0.8 * level[:SUSTAIN].max()
    share = np.minimum(np.arange(len(wave)) / SUSTAIN, 1)
    return wave * (held / level) ** share


def _crossfaded(going, coming):
    """At a steady level: by themselves two waves would swell or cancel, as they happen to meet."""
    share = np.sin(np.linspace(0, np.pi / 2, len(going))) ** 2
    mixed = going * (1 - share) + coming * share
    span = RATE // 12
    gain = (_level(going, span) * (1 - share) + _level(coming, span) * share) / _level(mixed, span)
    return mixed * gain ** np.minimum(1, 20 * share * (1 - share))  # both ends must stay as they are


def _level(wave, span):
    window = np.hanning(span)
    energy, weight = (_convolved(values, window)[span // 2:][:len(wave)] for values in (wave ** 2, np.ones(len(wave))))
    return np.sqrt(energy / weight)


def _convolved(a, b):
    size = 1 << (len(a) + len(b)).bit_length()
    return np.fft.irfft(np.fft.rfft(a, size) * np.fft.rfft(b, size), size)


def _between_frames(wave, fraction):
    size = 1 << len(wave).bit_length()
    return np.fft.irfft(np.fft.rfft(wave, size) * np.exp(2j * np.pi * np.fft.rfftfreq(size) * fraction), size)


def _most_like(wave, stretch, earliest):
    """The frame from `earliest` on before which the wave is most like the stretch."""
    return earliest + 1 + int(np.argmax(_convolved(wave, stretch[::-1])[earliest:len(wave)]))
