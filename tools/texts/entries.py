"""Reads the text files and knows in which line everything stands."""
import json
import pathlib
import re

FOLDER = pathlib.Path(__file__).resolve().parents[2] / "content/texts"
KEYS = {"text", "reader", "line", "max", "example", "fixed"}
READERS = ("child", "parent", "teacher")


class Entry:
    """One text (or list or table of texts) that one field of one place shows."""

    def __init__(self, path, place, field, data, where):
        self.key = f"{path.stem}/{place}/{field}"
        self.data, self.where = data, where
        self.same = data.get("same")
        self.reader, self.fixed = data.get("reader"), data.get("fixed", False)
        self.text = data.get("text", "")

    def texts(self):
        """Every single text in it, lists and tables included."""
        return list(leaves(self.text))


def leaves(text):
    if isinstance(text, str):
        yield text
    else:
        for part in text.values() if isinstance(text, dict) else text:
            yield from leaves(part)


def load(problems):
    """All entries by key. What can't be read is told in `problems`."""
    entries = {}
    for path in sorted(FOLDER.glob("*.json")):
        lines = path.read_text().split("\n")
        try:
            places = json.loads("\n".join(lines), object_pairs_hook=lambda pairs: once(pairs, path.name, problems))
        except ValueError as error:
            problems.append(f"{path.name}: {error}")
            continue
        for place, fields in places.items():
            start = find(lines, 0, f'  {json.dumps(place, ensure_ascii=False)}: {{')
            for field, data in fields.items():
                line = find(lines, start, f'    {json.dumps(field, ensure_ascii=False)}: {{')
                entry = Entry(path, place, field, data, Where(path.name, lines, line))
                entries[entry.key] = entry
    return entries


class Where:
    """Names file and line of a text: of the text itself if it stands on a line of its own."""

    def __init__(self, name, lines, start):
        self.name, self.lines, self.start = name, lines, start

    def of(self, text=None):
        line = self.start if text is None else find(self.lines, self.start, json.dumps(text, ensure_ascii=False), self.start)
        return f"{self.name}:{line + 1}"


def find(lines, start, words, otherwise=0):
    return next((i for i in range(start, len(lines)) if words in lines[i]), otherwise)


def once(pairs, name, problems):
    keys = [key for key, _ in pairs]
    problems += [f'{name}: "{key}" stands twice in one place' for key in sorted({k for k in keys if keys.count(k) > 1})]
    return dict(pairs)


def resolve(entries, problems):
    """What each key shows, with every "same" followed."""
    shown = {}
    for key, entry in entries.items():
        target = entries.get(entry.same) if entry.same else entry
        if target is None or target.same:
            problems.append(f'{entry.where.of()}: "same" must name a text as file/place/field, not "{entry.same}"')
        else:
            shown[key] = target.text
    return shown


def sentences(text):
    """Sentences without calls of one word such as "Hello!", which nobody stumbles over."""
    text = re.sub(r"^\d+\.", "", text)
    parts = re.split(r"(?<=[.!?…])\s+", re.sub(r"\s*\n+\s*", " ", text).strip())
    return [part for part in parts if len(words(part)) > 1]


def words(text):
    return re.findall(r"[^\W_][\w'’-]*", text)
