"""From a score or a list of layers to the finished, measured file."""
from contextlib import contextmanager
from pathlib import Path
from tempfile import TemporaryDirectory

import check
import score
import synth
from incremental import Fault
from measure import LEVELS, loudness
from programs import abc_to_midi, play_midi, sox


def music(out, abc, _font):
    """A loop: its last notes ring on into the first bar, as they do when it comes round."""
    with _workshop() as raw:
        _refuse(score.faults(out.stem, abc, raw / "read.mid"))
        seconds = score.seconds(abc)
        _play(f"{abc}[V:{score.voices(abc)[0]}] Z4 |\n", raw / "played.wav")
        sox(raw / "played.wav", raw / "all.wav", "highpass", 45)  # phones can't play what lies below
        sox(raw / "all.wav", raw / "round.wav", "trim", 0, seconds)
        sox(raw / "all.wav", raw / "ring.wav", "trim", seconds)
        sox("-m", "-v", 1, raw / "round.wav", "-v", 1, raw / "ring.wav", raw / "loop.wav")
        _level(raw / "loop.wav", out, "music", "-C", 5)
    _refuse(check.music(out, seconds))


def jingle(out, abc, _font):
    with _workshop() as raw:
        _play(abc, raw / "played.wav")
        _effect(raw / "played.wav", out)


def synthesised(out, layers):
    with _workshop() as raw:
        synth.write(raw / "played.wav", out.stem, layers)
        _effect(raw / "played.wav", out)


def _effect(played, out):
    """Silence off both ends, a very short fade in, a longer one out."""
    cut = played.with_name("cut.wav")
    sox(played, "-c", 1, cut,
        *"highpass 80 silence 1 0.001 0.3% reverse silence 1 0.005 0.3% fade 0.05 reverse fade 0.001".split())
    _level(cut, out, "effect", "-b", 16)
    _refuse(check.effect(out))


def _play(abc, wav):
    abc_to_midi(abc, wav.with_suffix(".mid"))
    play_midi(wav.with_suffix(".mid"), wav)


def _level(source, out, kind, *encoding):
    sox(source, *encoding, out, "gain", LEVELS[kind] - loudness(source, kind))


def _refuse(faults):
    if said := "; ".join(faults):
        raise Fault(said)


@contextmanager
def _workshop():
    with TemporaryDirectory() as folder:
        yield Path(folder)
