"""One note of the sound font, played by the FluidSynth library."""
import contextlib
import ctypes
import ctypes.util
import functools
from ctypes import c_char_p, c_double, c_float, c_void_p

import numpy as np

from incremental import Fault
from programs import FONT, RATE

FINE_TUNE = 52  # the sound font's number for it


@functools.cache
def _library():
    name = ctypes.util.find_library("fluidsynth")
    if not name or not FONT.exists():
        raise Fault("FluidSynth or its sound font is not installed; tools/packages/play.txt lists what is needed")
    library = ctypes.CDLL(name)
    library.new_fluid_settings.restype = library.new_fluid_synth.restype = c_void_p
    return library


@contextlib.contextmanager
def _synth():
    """A new one for each note, or a sample would depend on what was played before it."""
    fluid = _library()
    settings = c_void_p(fluid.new_fluid_settings())
    fluid.fluid_settings_setnum(settings, b"synth.sample-rate", c_double(RATE))
    for name, value in {"dynamic-sample-loading": 1, "lock-memory": 0, "reverb.active": 0, "chorus.active": 0}.items():
        fluid.fluid_settings_setint(settings, f"synth.{name}".encode(), value)
    synth = c_void_p(fluid.new_fluid_synth(settings))
    try:
        yield synth, fluid.fluid_synth_sfload(synth, c_char_p(bytes(FONT)), 0)
    finally:
        fluid.delete_fluid_synth(synth)
        fluid.delete_fluid_settings(settings)


def play(bank, program, key, velocity, seconds, cents=0.0):
    """The key held down for so long, dry and in mono."""
    fluid = _library()
    with _synth() as (synth, font):
        if fluid.fluid_synth_program_select(synth, 0, font, bank, program):
            raise Fault(f"the sound font has no program {program} in bank {bank}")
        fluid.fluid_synth_set_interp_method(synth, 0, 7)
        fluid.fluid_synth_set_gen(synth, 0, FINE_TUNE, c_float(cents))
        fluid.fluid_synth_noteon(synth, 0, key, velocity)
        wave = _render(synth, int(seconds * RATE))
    if np.abs(wave).max() < 1e-4:
        raise Fault(f"program {program} is silent on key {key}")
    return wave


def _render(synth, frames):
    sides = np.zeros((2, frames), np.float32)
    left, right = (c_void_p(side.ctypes.data) for side in sides)
    _library().fluid_synth_write_float(synth, frames, left, 0, 1, right, 0, 1)
    return sides.mean(axis=0, dtype=float)
