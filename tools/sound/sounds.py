"""The synthesised effects: birds, paper, water. Played ones stand in content/music/jingles.abc.

Names are those of the fields that play them; variants end in _1, _2 … Pitches come from C D E G A.
"""
from synth import Noise, Tone, hertz


def chirp(at, note, length=.09, volume=1):
    """One syllable of a bird: jumps up to its note, rests there and drops off."""
    top = hertz(note)
    return Tone(at, length, f"{top * .6} {top * 1.05} {top} {top} {top * .75}", volume, attack=.015, fall=.8, overtones=(1, .1))


def song(notes, step=.1, length=.09):
    return [chirp(i * step, note, length) for i, note in enumerate(notes.split())]


def landing(body, paper):
    """Two small feet on thick paper."""
    return [Tone(0, .11, body, .8, attack=.002, fall=3, overtones=(1, .4, .2)),
            Noise(0, .05, paper, .5, fall=3),
            Noise(.022, .06, paper, .4, fall=3)]


def drops(*blips):
    """Bubbles: short notes that slide upwards."""
    return [Tone(at, .07, pitch, .35, attack=.006, fall=1.5, overtones=(1,)) for at, pitch in blips]


def confetti(start, count, length):
    """Scraps of paper that flutter down, ever fewer."""
    return [Noise(start + length * (i / count) ** 1.6, .035, "3200 5200", .34 * (1 - i / count), fall=1.5, width=.5)
            for i in range(count)]


def firework(boom, sparks):
    bells = [Tone(.12 + .055 * i, .35, note, .22 * .93 ** i, fall=3, overtones=(1, 0, .2))
             for i, note in enumerate(sparks.split())]
    return [Tone(0, .3, boom, .9, attack=.003, fall=3, overtones=(1, .5, .25)),
            Noise(0, .4, "1400 300", .9, fall=3), *confetti(.1, 22, .7), *bells]


SOUNDS = {
    # The bird. Its long call is the hop motif.
    "soundBirdieTweet": song("C6 G6 E6 A6") + [chirp(.42, "G6", .2)],
    "soundBirdieFrustrated": [
        Tone(0, .16, "E6 G6 D6", .9, attack=.01, fall=.6, wobble=.5, speed=28),
        Tone(.19, .16, "D6 E6 C6", .9, attack=.01, fall=.6, wobble=.5, speed=26),
        Tone(.38, .36, "C6 D6 A5 G5", 1, attack=.01, fall=.8, wobble=.7, speed=22)],
    "soundBirdieShortTweets_1": song("G6 C7"),
    "soundBirdieShortTweets_2": song("E7 C7"),
    "soundBirdieShortTweets_3": song("A6 D7"),
    "soundBirdieShortTweets_4": song("D7 C7", .12),
    "soundBirdieShortTweets_5": song("C7", length=.15),
    "soundBirdieShortTweets_6": song("C7 E7 C7", .08, .07),
    "soundBirdieShortTweets_7": song("G6 E7", .085),
    "soundBirdieShortTweets_8": song("C7 D7 C7", .075, .07),
    "soundBirdieLanding_1": landing("G4 C4", "1500 700"),
    "soundBirdieLanding_2": landing("A4 D4", "1700 800"),
    "soundBirdieLanding_3": landing("E4 A3", "1300 700"),
    "soundBirdieLanding_4": landing("G4 D4", "1900 900"),
    "soundBirdieLanding_5": landing("A4 E4", "1400 600"),
    "soundBirdieLanding_6": landing("D4 G3", "1600 800"),

    # Water and paper.
    "soundWaterSplash": [
        Noise(0, .16, "500 2200", 1, attack=.004, fall=1.5), Noise(.05, .55, "2600 900", .8, attack=.05, fall=2.5),
        *drops((.1, "D5 A5"), (.19, "G5 D6"), (.27, "E5 C6"), (.38, "A5 E6"), (.5, "C6 G6"))],
    "soundConfettiPop": [
        Tone(0, .07, "C6 C4", 1, attack=.001, fall=2), Noise(0, .07, "2500 900", 1.1, attack=.001, fall=3),
        *confetti(.07, 34, 1.1)],
    "blockIntoSlot_1": [Noise(0, .03, "2400 1500", .6, fall=3), Tone(.018, .09, "G4", .8, .002, 4, (1, .5, .3))],
    "blockIntoSlot_2": [Noise(0, .03, "2200 1400", .6, fall=3), Tone(.018, .09, "E4", .8, .002, 4, (1, .5, .3))],
    "blockOutOfSlot_1": [Noise(0, .07, "900 2600", .5, .02, 1.5), Tone(.045, .08, "D4 A4", .8, .004, 2, (1, .4, .2))],
    "blockOutOfSlot_2": [Noise(0, .07, "1000 2800", .5, .02, 1.5), Tone(.045, .08, "E4 C5", .8, .004, 2, (1, .4, .2))],
    "fireworks_1": firework("C4 C3", "G6 E6 C7 A6 G6 D6"),
    "fireworks_2": firework("D4 D3", "A6 D7 G6 E6 A6 C6"),
    "fireworks_3": firework("G3 G2", "C7 G6 A6 E6 D6 G6"),

    # The pointing hand.
    "soundTutorialTapDown": [Tone(0, .1, "A5 G5", 1, .002, 4, (1, .3, .1)), Noise(0, .025, "2500", .35, fall=3)],
    "soundTutorialTapRelease": [Tone(0, .12, "G5 C6", .9, .003, 3, (1, .3, .1)), Noise(0, .02, "3200", .25, fall=3)],
    "soundTutorialTapDrag": [Noise(0, .34, "900 2600 1800", .9, .1, 1.3), Tone(.04, .28, "D5 G5", .22, .08, 1.3)],

    # The chord snake's neck.
    "upClip": [Tone(0, .5, "D4 A4 D5", 1, .006, 1.4, (1, .45, .25, .12), wobble=1.2, speed=17)],
    "downClip": [Tone(0, .42, "A4 D4 G3", 1, .006, 1.6, (1, .45, .25, .12), wobble=1, speed=14)],
}
