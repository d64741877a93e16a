"""How loud a sound is to the ear."""
import array
import math
from operator import mul

from programs import RATE, sox

LEVELS = {"music": -20, "effect": -16}  # decibels, as `loudness` gives them
STEP = RATE // 20  # energies are summed over 0.05 s
# The ear's weighting of ITU-R BS.1770, as two filters; 6 dB of room so that they cannot clip
EAR = """vol 0.5
         biquad 1.53512485958697 -2.69169618940638 1.19839281085285 1 -1.69065929318241 0.73248077421585
         biquad 1 -2 1 1 -1.99004745483398 0.99007225036621""".split()


def samples(path, *effects):
    """The left and right samples of a sound file, each from -1 to 1."""
    both = array.array("f", sox(path, "-t", "f32", "-r", RATE, "-c", 2, "-", *effects))
    return both[::2], both[1::2]


def loudness(path, kind):
    """Music: the whole piece without its pauses. Effects: the loudest tenth of a second."""
    left, right = samples(path, *EAR)
    steps = []
    for start in range(0, len(left), STEP):
        a, b = left[start:start + STEP], right[start:start + STEP]
        steps.append(4 * (sum(map(mul, a, a)) + sum(map(mul, b, b))) / STEP)
    width = 8 if kind == "music" else 2
    steps += [0] * (width - len(steps))
    blocks = [sum(steps[i:i + width]) / width for i in range(len(steps) - width + 1)]
    if kind != "music":
        return decibels(max(blocks))
    for below in (-70, None):  # first without silence, then without what is 10 dB under the rest
        floor = below if below else decibels(sum(blocks) / len(blocks)) - 10
        blocks = [block for block in blocks if decibels(block) > floor]
    return decibels(sum(blocks) / len(blocks))


def decibels(energy):
    return -0.691 + 10 * math.log10(energy + 1e-12)
