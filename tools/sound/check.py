"""What may be wrong with a finished sound: `music` and `effect` list it."""
from operator import mul

from measure import LEVELS, loudness, samples
from programs import RATE

PEAK = 10 ** (-1 / 20)  # no sample may pass -1 dB
EDGE = 0.01             # how loud the first and the last sample of an effect may be
PAUSE = 2.0             # seconds of silence that nobody should have to wait through


def music(path, seconds):
    left, right = samples(path)
    yield from any_sound(path, "music", left, right)
    if sum(map(mul, left, right)) < 0:
        yield "cancels itself out on a single loudspeaker"
    if seam(left, right) > 0.9:
        yield "clicks at the seam"
    if abs(len(left) / RATE - seconds) > 0.001:
        yield "loses the beat at the seam"


def effect(path):
    left, right = samples(path)
    yield from any_sound(path, "effect", left, right)
    if max(abs(left[0]), abs(left[-1])) > EDGE:
        yield "clicks"


def any_sound(path, kind, left, right):
    level = loudness(path, kind)
    if abs(level - LEVELS[kind]) > 0.5:
        yield f"its level is {level:.1f}, not {LEVELS[kind]}"
    if max(max(map(abs, left)), max(map(abs, right))) > PEAK:
        yield "clips"
    if longest_pause(left, right) > PAUSE:
        yield "falls silent"


def longest_pause(left, right):
    """Seconds without a sample above -60 dB."""
    longest = since = 0
    for i in range(0, len(left), 480):
        quiet = max(map(abs, left[i:i + 480] + right[i:i + 480])) < 0.001
        since = since + 0.01 if quiet else 0
        longest = max(longest, since)
    return longest


def seam(left, right):
    """The step from the last sample to the first, beside the largest step of the second around it."""
    def steps(channel):
        around = channel[-24000:] + channel[:24000]
        size = [abs(b - a) for a, b in zip(around, around[1:])]
        return size[23999] / (max(size) + 1e-9)
    return max(steps(left), steps(right))
