"""The programs that the sound is made with."""
import subprocess
from pathlib import Path

from incremental import Fault

RATE = 48000  # the mixer's
FONT = Path("/usr/share/sounds/sf2/FluidR3_GM.sf2")


def run(*command):
    """What the command prints, as bytes."""
    try:
        done = subprocess.run([str(word) for word in command], capture_output=True)
    except FileNotFoundError:
        raise Fault(f"{command[0]} is not installed; tools/packages/play.txt lists what is needed") from None
    if done.returncode:
        raise Fault(f"{command[0]} failed: {(done.stderr or done.stdout).decode(errors='replace').strip()}")
    return done.stdout


def sox(*words):
    return run("sox", "-V1", "-R", *words)  # -R: the same dither every time


def font_version():
    """Stands for the sound font in a job's arguments: reading its 140 MB would take longer than all the rest."""
    return FONT.stat().st_size if FONT.exists() else None


def abc_to_midi(abc, midi):
    """Writes the tune as a MIDI file, and answers what was said about it."""
    source = midi.with_suffix(".abc")
    source.write_text(abc)
    return run("abc2midi", source, "-o", midi).decode()


def play_midi(midi, wav):
    if not FONT.exists():
        raise Fault(f"{FONT} is not installed; tools/packages/play.txt lists what is needed")
    # No chorus: it is the opposite on the two sides, so a tablet's single loudspeaker loses it.
    run("fluidsynth", "-q", "-ni", "-C", 0, "-r", RATE, "-g", 0.5, "-O", "float", "-F", wav, FONT, midi)
