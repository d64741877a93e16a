"""The instruments as songs see them: their files in content/instruments, and their words in content/tables/instruments.csv."""
import csv
import json
import re
from dataclasses import dataclass
from pathlib import Path

CONTENT = Path(__file__).parents[2] / "content"
TABLE = CONTENT / "tables/instruments.csv"
FOLDER = CONTENT / "instruments"
SEMITONES = dict(C=0, D=2, E=4, F=5, G=7, A=9, B=11)


@dataclass
class Instrument:
    id: str
    category: str
    lowest: int     # of the notes that tunes are moved to
    highest: int
    octave: int     # scale, interval and chord puzzles start in the octave above this note
    bottom: int     # the lowest note that it can play; composer songs count its rows from here
    most_pattern_bars: int

    @property
    def is_drums(self):
        return self.category == "Drums"

    @property
    def is_bass(self):
        return self.category == "Bass"

    @property
    def plays_chords(self):
        """Basses get no intervals and chords, nor do drums."""
        return not self.is_drums and not self.is_bass


def pitch(name):
    """F4_Sharp and the like."""
    return SEMITONES[name[0]] + name.endswith("_Sharp") + 12 * (int(name[1]) - 1)


def read_file(path):
    return json.loads(re.sub(r'("[^"]*")|//.*', r"\1", path.read_text(encoding="utf-8")))


def read_instruments():
    """By the words of songbooks and levels. A row without its file is the business of tools/tables."""
    lines = [line for line in TABLE.read_text(encoding="utf-8").splitlines() if line and line[0] != "#"]
    found = {}
    for row in csv.DictReader(lines):
        path = FOLDER / f"{row['id']}.json"
        if not path.exists():
            continue
        file = read_file(path)
        notes = [pitch(drum["note"]) for drum in file.get("drums", [])] or [pitch(file[end]) for end in ("lowestNote", "highestNote")]
        found[row["word"]] = Instrument(
            row["id"], row["category"], lowest=pitch(row["tunes_from"]) if row["tunes_from"] else notes[0], highest=notes[-1],
            octave=pitch(file.get("puzzleDefaultNote", "C1")), bottom=notes[0], most_pattern_bars=file.get("mostPatternBars", 5))
    return found


def read_worlds():
    """The world that each instrument of the game comes from, by its id; the joker has none."""
    files = {path.stem: read_file(path) for path in sorted(FOLDER.glob("*.json"))}
    return {name: file["worldType"] for name, file in files.items() if "worldType" in file}
