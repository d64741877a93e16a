"""Checks the songs and gives all files that are made of them."""
import json
import sys
from pathlib import Path

import tasks
from library import Library
from library_rules import LibraryChecker
from practice import Practice, read_names
from practice_rules import PracticeChecker
from rows import Builder
from rules import SEPARATOR, Checker
from songbook import SourceError

SONGS = Path(__file__).resolve().parents[2] / "content/songs"


def made_files():
    """Problems of the sources end the program."""
    try:
        catalogue, problems = make_catalogue()
        others, more = make_others(catalogue.instruments)
    except SourceError as error:
        sys.exit(str(error))
    if problems + more:
        sys.exit("\n".join(problems + more))
    return {"songs/catalogue.txt": catalogue.text} | others


def make_catalogue():
    catalogue = Builder(SONGS).catalogue
    segments = dict(packs=catalogue.packs, melodies=catalogue.melodies, **catalogue.puzzles)
    catalogue.text = f"\n{SEPARATOR}\n".join(json_lines(rows) for rows in segments.values()) + "\n"
    places = {name: [catalogue.places[id(row)] for row in rows] for name, rows in segments.items()}
    return catalogue, Checker(catalogue.text, places, catalogue.instruments.values()).problems


def make_others(instruments):
    """The files beside the catalogue: songs of the composer, practice runs, tasks for teachers."""
    library, practice = Library(SONGS, instruments), Practice(SONGS / "practice.txt")
    exercises = tasks.read_tasks(SONGS / "tasks.txt", practice, instruments)
    problems = LibraryChecker(library).problems
    checker = PracticeChecker(practice)
    checker.check(exercises, read_names(SONGS / "names.txt"), instruments)
    problems += checker.problems
    if problems:
        return {}, problems
    return {"values/practice_runs.json": practice.fields} | library.files() | tasks.files(exercises, library.songs["tasks"]), []


def json_lines(rows):
    """One row a line, so that a change of a song shows as a change of its lines."""
    return "[\n" + ",\n".join(json.dumps(row, ensure_ascii=False) for row in rows) + "\n]"
