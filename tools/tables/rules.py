"""Checks the sources against what the game expects of its tables. Each problem names its file and line."""
import datetime
import json
import struct
import sys
from collections import Counter

from challenges import SEPARATOR, WEEK
from library import INSTRUMENT_WORLDS, OWNED
from practice_rules import PracticeChecker
from songbook import SourceError
from sources import Sources
from tables import SHORTEST_CHALLENGE, Tables
from tasks import THEMES

RARITIES = ["Common", "Rare", "Epic", "Legendary"]
CATEGORIES = ["Guitars", "Drums", "Keys", "Bass", "Misc"]
HATS = ["Christmas", "Crown", "Pharaoh", "Pirate", "Reggae", "Viking", "Wizard"]
SONG_ACTIONS = ["Open_SongPack_Purchase", "Open_SongPack_Continue", "Select_SongPack"]
ACTIONS = [*SONG_ACTIONS, "Open_CoinShop", "Open_Sequencer", "Open_Sequencer_Not_Visited",
           "Open_Sequencer_Already_Visited", "Open_HatShop", "Open_Practice", "Open_Published_Songs", "Player_Sign_In",
           "Game_Economy", "Daily_Challenge", ""]
ASSUMED_COUNTRY = "FI"     # until the backend has told the country


def make_tables(folder, today):
    """The finished tables. Problems of the sources end the program."""
    try:
        sources = Sources(folder)
    except SourceError as error:
        sys.exit(str(error))
    tables = check(sources, today)
    if sources.problems:
        sys.exit("\n".join(sources.problems))
    return tables


def check(sources, today):
    for name in sources.tables:
        check_numbers(sources, name)
    if not sources.problems:
        for rule in (check_instruments, check_shop, check_hats, check_rewards, check_ages, check_messages,
                     check_save_keys, check_challenges):
            rule(sources)
    if sources.problems:
        return None
    tables = Tables(sources, today)
    check_levels(sources, tables)
    check_texts(sources, tables, today)
    return tables


def check_numbers(sources, name):
    numbers = dict(
        instruments="player_level", coin_packs="coins diamonds picture", age_limits="age",
        daily_rewards="day amount picture", player_levels="up_to_level experience coins diamonds",
        spin_wheel="amount", in_app_messages="id priority").get(name, "").split()
    for row in sources.tables[name]:
        sources.need(SEPARATOR not in "".join(row.values()), row, "three full stops cut the game's texts apart; write …")
        for column in numbers:
            sources.need(row[column].isdecimal() and str(int(row[column])) == row[column], row,
                         f"{column} \"{row[column]}\" isn't a whole number")


def need_once(sources, rows, column, expected):
    """Each of the expected names has exactly one row."""
    found = [row[column] for row in rows]
    for row in rows:
        sources.need(row[column] in expected, row, f"the game has no {row[column]}")
        sources.need(found.count(row[column]) == 1, row, f"{row[column]} stands twice")
    for name in expected:
        sources.need(name in found, rows[-1], f"{name} is missing in this table")


# Shop

def check_instruments(sources):
    need, words = sources.need, [row["word"] for row in sources.instruments]
    prices = Counter((row["rarity"], row["coins"]) for row in sources.instruments)
    need_once(sources, sources.instruments, "id", INSTRUMENT_WORLDS)
    for row in sources.instruments:
        name = row["id"]
        need(row["name"], row, "the shop shows its name")
        need(row["word"].isalpha() and words.count(row["word"]) == 1, row, "songbooks need a word for it, of letters and its own")
        need(row["category"] in CATEGORIES, row, f"the shop has no shelf {row['category']}")
        need((row["turn"] or "0").isdecimal(), row, "turn is a whole number of degrees")
        need(row["rarity"] in RARITIES, row, f"rarity is one of {RARITIES}")
        if name in OWNED:
            need(not row["coins"], row, "every player owns it from the start, so it has no price")
            continue
        if not need(row["coins"].isdecimal() and 0 < int(row["coins"]) < 10**6, row, "coins: 1 to 999999"):
            continue
        usual = max((price for price in prices if price[0] == row["rarity"] and price[1]), key=prices.get)[1]
        need(row["coins"] == usual, row, f"all of one rarity cost the same: {row['rarity']} ones {usual} coins")
        check_gift(sources, row)
        if not row["gift_pack"]:
            for pack in sources.packs.values():
                needed = any(name == instrument for level in pack["levels"] for _, instrument, _ in level)
                need(not needed or int(row["player_level"]) <= pack["player_level"], row,
                     f"song pack {pack['id']} opens at player level {pack['player_level']} and needs it")


def check_gift(sources, row):
    need, level = sources.need, row["gift_level"]
    if not row["gift_pack"]:
        return need(not level and not row["gift_text"], row, "a gift needs its song pack")
    pack = sources.packs.get(int(row["gift_pack"])) if row["gift_pack"].isdecimal() else None
    if need(pack, row, f"there is no song pack {row['gift_pack']}") and level != "end":
        exists = level.isdecimal() and 0 < int(level) <= len(pack["levels"])
        need(exists and pack["levels"][int(level) - 1][0][1] == row["id"], row,
             f"a gift comes where a level opens with it; level {level} of song pack {pack['id']} doesn't")
    need(row["gift_text"], row, "a gift has a text")


def check_shop(sources):
    need, packs = sources.need, sources.coin_packs
    rate = int(packs[0]["coins"]) / int(packs[0]["diamonds"])
    for number, row in enumerate(packs):
        need(int(row["coins"]) / int(row["diamonds"]) == rate, row, "a diamond is worth the same in every pack")
        need(row["picture"] == str(number), row, "pictures count from 0 in the order of the packs")
        need(not number or int(row["coins"]) > int(packs[number - 1]["coins"]), row, "packs grow from line to line")
    fields = sources.spin_wheel
    for row in fields:
        need(row["type"] in ("Coins", "Diamonds") and int(row["amount"]) > 0, row, "a prize is some coins or diamonds")
    share = struct.unpack("f", struct.pack("f", 1 / len(fields)))[0]
    need(share * len(fields) == 1, fields[-1], f"{len(fields)} equal chances don't add up to exactly 1; take 4 or 8 fields")


def check_hats(sources):
    need = sources.need
    need_once(sources, sources.hats, "id", HATS)
    for row in sources.hats:
        need(row["name"] and "\\" not in row["name"], row, "a hat has a name without backslashes")
        prices = [row[column] for column in ("coins", "diamonds") if row[column]]
        need(len(prices) == 1 and prices[0].isdecimal() and 0 < int(prices[0]) < 10**6, row,
             "a hat has one price, in coins or in diamonds: without it, it couldn't be had after its date")
        need(bool(row["song_pack"]) == bool(row["until"]), row, "a song hat has a song pack and a date")
        if row["song_pack"]:
            need(row["song_pack"].isdecimal() and int(row["song_pack"]) in sources.packs, row, "there is no such song pack")
            try:
                datetime.date.fromisoformat(f"2027-{row['until']}")
            except ValueError:
                need(False, row, f"\"{row['until']}\" isn't a month and day of every year, like 07-31")
    need(any(row["song_pack"] for row in sources.hats), sources.hats[0], "at least one hat is won by a song")


# Rewards

def check_rewards(sources):
    need, days = sources.need, sources.daily_rewards
    need([row["day"] for row in days] == list("1234567"), days[-1], "there are seven days, 1 to 7")
    for row in days:
        need(row["type"] in ("Coins", "Gems"), row, "type is Coins or Gems")
        need(0 < int(row["amount"]) < 10**4, row, "amount: 1 to 9999")
        need(1 <= int(row["picture"]) <= 3, row, "there are three pictures of each kind")


def check_levels(sources, tables):
    need, lines = sources.need, sources.player_levels
    gain = max(sources.components["PlayerDataManager"][f"expPerLevel{level}"] for level in ("Easy", "Medium", "Hard"))
    for before, row in zip([None, *lines], lines):
        need(int(row["experience"]) >= gain, row, f"a level takes at least {gain}, what one song level gives")
        need(int(row["up_to_level"]) > (int(before["up_to_level"]) if before else 1), row, "levels rise from line to line")
    count = len(tables.files["player_levels"])
    need(50 <= count <= 100, lines[-1], f"{count} levels; the game wants 50 to 100")
    for row in sources.instruments:
        need(1 <= int(row["player_level"]) <= count, row, "there is no such player level")


def check_ages(sources):
    need, known = sources.need, []
    adult = sources.components["Tuner"]["parentAgeLimitDefault"]
    for row in sources.age_limits:
        need(13 <= int(row["age"]) < adult, row, f"limits lie between 13 and {adult}")
        for country in row["countries"].split():
            need(len(country) == 2 and country.isalpha() and country.isupper(), row, f"{country} isn't a country code")
            need(country not in known, row, f"{country} stands twice")
            need(country != ASSUMED_COUNTRY, row, f"{country} stands for every unknown country and must keep {adult}")
            known.append(country)


# Texts that client and backend share

def check_messages(sources):
    """All but their words, which tools/texts/check knows."""
    need, ids = sources.need, [row["id"] for row in sources.in_app_messages]
    for row in sources.in_app_messages:
        need(int(row["id"]) > 0 and ids.count(row["id"]) == 1, row, "every message has its own number")
        need(int(row["priority"]) <= 10, row, "priorities are 1 to 10; 0 is none")
        need(row["align"] in ("", "Align_Left", "Align_Flush"), row, "align is empty, Align_Left or Align_Flush")
        need(row["action"] in ACTIONS, row, f"the game doesn't know the action {row['action']}")
        number = row["song_pack"]
        need(not number or row["action"] in SONG_ACTIONS and int(number) in sources.packs, row, "no such song pack here")
        need(number or row["action"] != "Select_SongPack", row, "Select_SongPack needs its song pack")


def check_challenges(sources):
    need, plan = sources.need, sources.settings["calendar"]
    days = plan["days"]
    need(1 <= len(days) <= 7 and set(days) <= set(THEMES), "days", f"up to seven of {', '.join(THEMES)}")
    need(set(days) <= {run.theme for run in sources.runs}, "days", "a theme without a line in challenges.csv")
    for reward in plan["rewards"]:
        amount, _, currency = reward.partition(" ")
        need(currency in ("Coins", "Diamonds") and int(amount) > 0, "rewards", f"can't read \"{reward}\"")
        need(int(amount) % len(days) == 0, "rewards", f"{reward}: each day should be worth a whole number")
    need(plan["coming weeks"] >= 2 and plan["past weeks"] >= 1, "coming weeks", "two weeks ahead and one behind at least")
    checker = PracticeChecker(sources.practice)
    for run in sources.runs:
        checker.check_run(run)
    sources.problems += checker.problems


def check_texts(sources, tables, today):
    """Reads both texts back as the game does."""
    need = sources.need
    for name, text, highest_cell in (("ServerCombinedDataManager", tables.combined, 150),
                                     ("ServerDailyChallengeManager", tables.calendar.text, 200)):
        component = sources.components[name]
        need(component["splitDataCellCountMax"] == highest_cell, name, f"the format ends with cell {highest_cell}")
        room = (highest_cell + 1) * component["splitDataCellLengthMax"]
        need(len(text) <= room, name, f"its text has {len(text)} characters, {len(text) - room} too many")
        need(all(ord(letter) < 0x10000 for letter in text), name, "letters beyond U+FFFF could be cut apart")
    parts = tables.combined.split(sources.components["ServerCombinedDataManager"]["dataSeparator"])
    need(len(parts) == 4 and all(isinstance(json.loads(part), list) for part in parts), "dataSeparator",
         "a text of the tables holds the separator")
    for row in tables.files["hats"]:
        if row["Song_ID"]:
            until = datetime.date(*(int(row[f"Song_Challenge_Deadline_{part}"]) for part in ("Year", "Month", "Day")))
            need(until >= today + SHORTEST_CHALLENGE, "hats.csv", "too little time for a song")

    parts = tables.calendar.text.split(SEPARATOR)
    if need(len(parts) == 8, "calendar", f"a name in the challenges holds \"{SEPARATOR}\""):
        starts = [datetime.date(*map(int, week["Start_Date"].split("-"))) for week in json.loads(parts[0])]
        need(all(after - before == WEEK for before, after in zip(starts, starts[1:])), "calendar", "weeks follow each other")
        need(starts[0] <= today < starts[-1], "calendar", "without a week to come, the last one is never paid")
        need(all(day.weekday() == 0 for day in starts), "first week", "weeks begin on a Monday")


def check_save_keys(sources):
    lists = sources.components["ServerManager"]
    swap, exceptions = lists["playerSaveDataKeyDotSwap"], lists["playerSaveDataKeyLastDotExceptions"]
    for place, key in sources.save_keys:
        back = key.replace(".", "_")
        if any(text in back for text in swap):
            back = back.replace("_", ".")
        if any(text in back for text in exceptions):
            first, dot, rest = back.partition(".")
            back = first + dot + rest.replace(".", "_")
        sources.need(back == key, place, f"{key} comes back from the backend as {back}")
