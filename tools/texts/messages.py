"""Checks the words of the in-app messages. tools/tables carries them to the backend and checks the rest."""
import csv
import re

from entries import FOLDER
from rules import characters, simple

FILE = FOLDER / "in_app_messages.csv"
PLACEHOLDERS = {"Open_SongPack_Continue": ["%U"], "Open_SongPack_Purchase": ["%U1", "%U2"]}
FOR_PARENTS = "Player_Sign_In"
TITLE, TEXT = 28, 100  # characters


def check(problems):
    """Returns (where, text) of each text for the spelling."""
    lines = FILE.read_text().split("\n")
    head = next(i for i, line in enumerate(lines) if not line.startswith("#"))
    texts = []
    for number, row in enumerate(csv.DictReader(lines[head:]), head + 2):
        where, title, text = f"{FILE.name}:{number}", row["title"], row["text"].replace("|", "\n")
        texts += [(where, title), (where, text)]
        bad = characters(title) + characters(text)
        if row["action"] != FOR_PARENTS:
            bad += simple(text)
        holders = PLACEHOLDERS.get(row["action"], [])
        if re.findall(r"%U\d?", text) != holders or "%" in title:
            bad.append(f"the text of {row['action']} holds {' and '.join(holders) or 'no placeholder'}")
        if len(title) > TITLE or len(text) > TEXT:
            bad.append(f"a title has at most {TITLE}, a text at most {TEXT} characters")
        problems += [f"{where}: {what}" for what in bad]
    return texts
