"""Makes the records of the songs in composer form: song packs, templates and published songs.

They go into the backend's tree, one file for each of its roots; packs and templates also into the copies that the game
uses without a connection, which bear the names of the settings that hold them.
"""
import hashlib
import json
import re
from collections import Counter
from datetime import datetime, timedelta
from pathlib import Path

from composer import SCALES, Song
from cutter import Cutter
from instruments import read_worlds
from songbook import SourceError, read_book

BOOKS = ("packs", "templates", "published", "tasks")
TEXTS = json.loads((Path(__file__).parents[2] / "content/texts/world.json").read_text(encoding="utf-8"))
WORLDS = {name: world for world, name in TEXTS["HubWorldBanner"]["bannerData"]["text"].items()}
DIFFICULTIES = ["Tutorial", "Easy", "Medium", "Hard"]
CATEGORIES = ["Beats", "Basslines", "ChordProgression", "Melodies"]
FORBIDDEN = "!\"#¤%&/=?`@£$€{[]}()\\,.'*¨^~+:|"       # in the backend's keys
LETTERS = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"
DIAMONDS = 1
OWNED = {"Piano_Upright", "Drum_Pop"}    # what every player has from the start


INSTRUMENT_WORLDS = read_worlds()


class Library:
    def __init__(self, folder, instruments):
        self.songs = {book: [Song(tune, instruments) for tune in read_book(folder / "composer" / f"{book}.abc")]
                      for book in BOOKS}
        self.levels = {id(song): Cutter(song).levels for book in BOOKS for song in self.songs[book]}

    def files(self):
        packs = list(map(self.pack, self.songs["packs"]))
        templates = sorted(map(template, self.songs["templates"]), key=lambda row: row["name"].lower())
        published = list(map(self.published, self.songs["published"]))
        next_id = max(int(pack["songId"]) for pack in packs) + 1
        found = {
            "backend/songPacks.json": {"_nextSongId": str(next_id)} | {pack_key(pack): pack for pack in packs},
            "backend/songTemplates.json": {joined(row["category"], row["name"]): row for row in templates},
            "backend/publishedSongs.json": {song["serverPath"]: song for song in published},
            "backend/playerSocial.json": self.authors(published),
            "songs/offline/offlineCustomSongs.json": dict(array=list(map(offline_pack, packs)))}
        for category in CATEGORIES:
            found[f"songs/offline/offlineTemplate{category}.json"] = dict(array=[
                dict(myName=row["name"], myCategory=category, jsonMainData=row["jsonMainData"],
                     jsonTracksData=row["jsonTracksData"]) for row in templates if row["category"] == category])
        return found

    def pack(self, song):
        world, difficulty = words(song, "G", r"(\w+) (\w+)$", "G:Pop Easy, a world and a difficulty")
        if world not in WORLDS or difficulty not in DIFFICULTIES[1:]:
            raise SourceError(f"{song.place}: the worlds are {', '.join(WORLDS)}, the difficulties Easy, Medium, Hard")
        return dict(isReleased="True", songId=song.tune.number, songName=song.title, songArtist=song.tune.composer,
                    songGenre=WORLDS[world], songDifficulty=difficulty, mapLevels=str(len(self.levels[id(song)])),
                    songInfoScaleType=song.scale) | song.texts

    def published(self, song):
        date, likes = words(song, "H", r"(\d{4}-\d\d-\d\d), (\d+) likes?$", "H:2026-03-14, 27 likes")
        author = song.tune.composer
        code = code_of(f"{author}: {song.title}", 40)
        moment = day(song, date) + timedelta(hours=14, seconds=code_number(code) % 18000)
        path = "".join(code[20 + index % 20] if letter in FORBIDDEN else letter
                       for index, letter in enumerate(song.title))
        return dict(uniqueId=code[:20], userId=code_of(author, 28), userName=author, songName=song.title,
                    songGenre=genre([track.instrument.id for track in song.tracks]), likes=likes) | song.texts | dict(
                    mapLevelCount=str(len(self.levels[id(song)])), autoRemoveTimer=ticks(moment),
                    publishedTimestamp=ticks(moment), serverPath=path)

    def authors(self, published):
        """The names of the authors are taken, and a tap on a song shows what its author likes."""
        names, profiles = {}, {}
        for author in sorted({song["userName"] for song in published}):
            own = [song for song in published if song["userName"] == author]
            instruments = Counter(track.instrument.id for song in self.songs["published"]
                                  if song.tune.composer == author for track in song.tracks)
            names[author] = ""
            profiles[author] = dict(
                PlayerLevel=str(2 + 2 * len(own) + sum(int(song["likes"]) for song in own) // 25),
                Profile_FavoriteInstrument=instruments.most_common(1)[0][0],
                Profile_FavoriteGenre=Counter(song["songGenre"] for song in own).most_common(1)[0][0],
                userId=own[0]["userId"])
        return dict(playerNames=names, playerIdentification=profiles)


def template(song):
    category, = words(song, "G", r"(\w+)(?:, pentatonic)?$", f"G:{CATEGORIES[0]}")
    if category not in CATEGORIES:
        raise SourceError(f"{song.place}: the categories are {', '.join(CATEGORIES)}")
    return dict(name=song.title, category=category) | song.texts


def offline_pack(pack):
    return dict(IsReleased=True, SongId=int(pack["songId"]), SongName=pack["songName"], SongArtist=pack["songArtist"],
                SongGenre=list(WORLDS.values()).index(pack["songGenre"]),
                Difficulty=DIFFICULTIES.index(pack["songDifficulty"]), MapLevelCount=int(pack["mapLevels"]),
                PriceType=DIAMONDS, PriceValue=0, SongInfoScaleType=list(SCALES).index(pack["songInfoScaleType"]),
                jsonMainData=pack["jsonMainData"], jsonTracksData=pack["jsonTracksData"])


def pack_key(pack):
    world = next(word for word, genre in WORLDS.items() if genre == pack["songGenre"])
    return joined(world, pack["songDifficulty"], pack["songName"])


def joined(*words):
    return "_".join(words).replace(" ", "")


def words(song, field, form, example):
    found = re.match(form, song.tune.facts.get(field, ""))
    if not found:
        raise SourceError(f"{song.place}: {song.title}: this needs a line like {example}")
    return found.groups()


def day(song, text):
    try:
        return datetime.fromisoformat(text)
    except ValueError:
        raise SourceError(f"{song.place}: {song.title}: there is no day {text}") from None


def genre(instruments):
    """The world that most instruments come from; a rock guitar decides alone."""
    counts = Counter(INSTRUMENT_WORLDS[name] for name in instruments)
    return max(["Electronic", "Rock", "Classic", "Pop", "Natural"], key=lambda world: (
        world == "Rock" and counts["Rock"] > 0, counts[world]))


def ticks(moment):
    """Tenths of a microsecond since the first day of year 1."""
    return str((moment - datetime(1, 1, 1)) // timedelta(microseconds=1) * 10)


def code_number(code):
    return int(hashlib.sha256(code.encode()).hexdigest(), 16)


def code_of(text, length):
    """Letters and digits that look random but stay the same from one making to the next."""
    number, found = code_number(text), ""
    for _ in range(length):
        number, digit = divmod(number, len(LETTERS))
        found += LETTERS[digit]
    return found
