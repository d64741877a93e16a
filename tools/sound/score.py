"""Reads the scores as a careful teacher would: how long they last, bars of the wrong length, notes that rub.

Two notes a semitone (or an octave more) apart that sound together for longer than an eighth
are reported with their bar and voices. A tune that means it may stand in MEANT.
"""
import re
import struct

from programs import abc_to_midi

EIGHTH = 240  # ticks
DRUMS = 9
MEANT = set()  # ("hub", 12): the rub in bar 12 of the hub is wanted


def tunes(abc):
    """(title, text) of each tune of a file, all numbered 1: a tune that is put in between changes no other."""
    for tune in re.split(r"^X:.*\n", abc, flags=re.M)[1:]:
        yield re.search(r"^T:(.+)", tune, re.M)[1].strip(), f"X:1\n{tune.strip()}\n"


def voices(abc):
    return re.findall(r"^V:(\w+)", abc, re.M)


def seconds(abc):
    """One round of the loop: bars of the first voice, times metre, by tempo. Z4 | stands for four silent bars."""
    metre, beat, tempo = (re.search(pattern, abc, re.M) for pattern in (r"^M:(.+)", r"^Q:(.+)=", r"^Q:.+=(\d+)"))
    music = "".join(line for line in abc.splitlines() if line.startswith(f"[V:{voices(abc)[0]}]"))
    bars = music.count("|") + sum(int(silent) - 1 for silent in re.findall(r"Z(\d+)", music))
    return bars * fraction(metre[1]) / fraction(beat[1]) * 60 / int(tempo[1])


def fraction(text):
    over, under = text.split("/")
    return int(over) / int(under)


def faults(name, abc, midi):
    """What is wrong with a piece; `midi` is a file to work in."""
    yield from re.findall(r"(?:Warning|Error).*", abc_to_midi(abc, midi))
    played = tracks(midi.read_bytes())
    over, under = re.search(r"^M:(\d+)/(\d+)", abc, re.M).groups()
    bar = int(over) * 1920 // int(under)
    heard = sorted((start, end, pitch, voice) for voice, track in zip(voices(abc), list(played)[1:])
                   for start, end, pitch in notes(track))
    for i, (start, end, pitch, voice) in enumerate(heard):
        for start2, end2, pitch2, voice2 in heard[i + 1:]:
            if start2 >= end:
                break
            together = min(end, end2) - start2
            number = start2 // bar + 1
            if abs(pitch - pitch2) in (1, 13) and together > EIGHTH and (name, number) not in MEANT:
                yield f"bar {number}: {voice} and {voice2} rub for {together / EIGHTH:.0f} eighths"


def tracks(midi):
    """The bytes of every track of a MIDI file."""
    at = 14
    while at < len(midi):
        size = struct.unpack(">I", midi[at + 4:at + 8])[0]
        yield midi[at + 8:at + 8 + size]
        at += 8 + size


def notes(track):
    """(start, end, pitch) of a track's notes, drums left out. abc2midi writes every status byte."""
    at = time = 0
    sounding = {}
    while at < len(track):
        delta = 0
        while True:
            delta = delta << 7 | track[at] & 127
            at += 1
            if track[at - 1] < 128:
                break
        time += delta
        status = track[at]
        if status == 0xFF:
            at += 3 + track[at + 2]
            continue
        pitch, force = track[at + 1], track[at + 2]
        if status >> 4 == 9 and force:
            sounding[pitch] = time
        elif status >> 4 in (8, 9) and pitch in sounding and status & 15 != DRUMS:
            yield sounding.pop(pitch), time, pitch
        at += 2 if status >> 4 in (12, 13) else 3
