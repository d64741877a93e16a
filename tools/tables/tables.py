"""Turns the sources into the forms that the game reads."""
import datetime
import json

from challenges import Calendar

SHORTEST_CHALLENGE = datetime.timedelta(days=60)
MESSAGE_SIZE = 46


def compact(rows):
    return json.dumps(rows, ensure_ascii=False, separators=(",", ":"))


def one_row_a_line(rows):
    return "[\n" + ",\n".join(json.dumps(row, ensure_ascii=False) for row in rows) + "\n]\n"


def next_date(month_day, today):
    """The next such day that leaves enough time to finish a song pack."""
    month, day = map(int, month_day.split("-"))
    dates = (datetime.date(today.year + years, month, day) for years in range(3))
    return next(date for date in dates if date >= today + SHORTEST_CHALLENGE)


def cells(text, component):
    """The text in numbered pieces. All cells are written, so that nothing stays of a longer text that stood there."""
    length, highest = component["splitDataCellLengthMax"], component["splitDataCellCountMax"]
    return {str(number): text[number * length : (number + 1) * length] for number in range(highest + 1)}


class Tables:
    def __init__(self, sources, today):
        self.sources, self.today = sources, today
        self.files = dict(shop_instruments=self.instruments(), shop_coins=self.coin_packs(), hats=self.hats(),
                          daily_rewards=self.daily_rewards(), player_levels=self.player_levels())
        self.combined = sources.components["ServerCombinedDataManager"]["dataSeparator"].join(map(compact, (
            self.server_settings(), self.files["hats"], self.files["daily_rewards"], self.messages())))
        self.calendar = Calendar(sources, today)

    def made_files(self):
        return ({f"tables/{name}.txt": one_row_a_line(rows) for name, rows in self.files.items()}
                | {"values/tables.json": self.components()}
                | {f"{name}.json": data for name, data in self.backend().items()})

    # Shipped tables: all values are texts

    def instruments(self):
        rows = []
        for row in self.sources.instruments:
            at_end = row["gift_level"] == "end"
            rows.append(dict(
                name=row["id"], price_coin=row["coins"] or "0", price_diamond="",
                category=row["rarity"], player_level=row["player_level"],
                free_gift_song_completed="True" if at_end else "False", free_gift_song_id=row["gift_pack"],
                free_gift_level_number="" if at_end else row["gift_level"], free_gift_description=row["gift_text"]))
        return rows

    def coin_packs(self):
        return [dict(item_amount=row["coins"], price_diamonds=row["diamonds"], icon_index=row["picture"])
                for row in self.sources.coin_packs]

    def hats(self):
        """Song hats first, the nearest date on top: the hub shows the first."""
        rows = []
        for row in self.sources.hats:
            until = next_date(row["until"], self.today) if row["until"] else None
            rows.append((until or datetime.date.max, dict(
                Name=row["name"], ID=row["id"], Coin_Price=row["coins"], Diamond_Price=row["diamonds"],
                Song_ID=row["song_pack"],
                Song_Challenge_Deadline_Year=str(until.year) if until else "",
                Song_Challenge_Deadline_Month=str(until.month) if until else "",
                Song_Challenge_Deadline_Day=str(until.day) if until else "")))
        return [row for _, row in sorted(rows, key=lambda pair: pair[0])]

    def daily_rewards(self):
        return [dict(ICON_ID=row["picture"], REWARD_TYPE=row["type"], REWARD_AMOUNT=row["amount"])
                for row in self.sources.daily_rewards]

    def player_levels(self):
        rows, total = [dict(lvl="1", xp="0", diamonds="0", coins="0")], 0
        for row in self.sources.player_levels:
            for level in range(len(rows) + 1, int(row["up_to_level"]) + 1):
                total += int(row["experience"])
                rows.append(dict(lvl=str(level), xp=str(total), diamonds=row["diamonds"], coins=row["coins"]))
        return rows

    # The parts of the combined text that have no file of their own

    def server_settings(self):
        build = self.sources.components["Tuner"]["buildVersionAndroid"]
        return [dict(type="build_version_android", value=str(build))] + [
            dict(type=f"shop_item_{row['id']}", value="1") for row in self.sources.instruments]

    def messages(self):
        return [dict(MESSAGE_ID=int(row["id"]), DISABLED=0, PRIORITY=int(row["priority"]), ACTION_TYPE=row["action"],
                     ACTION_VALUE=row["song_pack"], TEXT_TITLE=row["title"], TEXT_MESSAGE=row["text"].replace("|", "\n"),
                     FONT_SIZE_MESSAGE=MESSAGE_SIZE, FONT_ALIGN_MESSAGE=row["align"])
                for row in self.sources.in_app_messages]

    # Fields of components

    def components(self):
        sources = self.sources
        components = json.loads(json.dumps(sources.components))
        components["Tuner"]["playerUnderageLimits"] = [
            dict(underageLimit=int(row["age"]), countryCodes=row["countries"].split()) for row in sources.age_limits]
        components["InstrumentManager"] = dict(
            freeInstruments=[row["id"] for row in sources.instruments if not row["coins"]])
        components["Instrument"] = {row["id"]: dict(
            shopItemName=row["name"], instrumentCategory=row["category"],
            enableSequencerChords=sources.playable[row["id"]].plays_chords) for row in sources.instruments}
        components["InstrumentShopIconManager"] = dict(shopIcons=[
            dict(instrumentID=row["id"], sprite=f"band/{row['id']}", turn=int(row["turn"] or 0)) for row in sources.instruments])
        components["SpinWheel"]["rewardData"] = self.spin_wheel()
        components["CachePlayerAccessories"] = dict(prefabHats=[dict(
            name=row["id"], itemType=row["id"], pathPrefab=f"hats/{row['id'].lower()}",
            pathPrefab_SoloSad=f"hats/{row['id'].lower()}_sad", isSoloWings=True, isSoloWingInFront=False,
            isSoloHandInFront=False) for row in sources.hats])
        components["ServerCombinedDataManager"]["developerCombinedData"] = self.combined
        return components

    def spin_wheel(self):
        fields = self.sources.spin_wheel
        return [dict(type=row["type"], amount=int(row["amount"]), rotationAngle=360 / len(fields) * number,
                     probability=1 / len(fields)) for number, row in enumerate(fields)]

    # What fills an empty backend: the texts cut into numbered cells

    def backend(self):
        combined, challenge = (self.sources.components[f"Server{name}Manager"]
                               for name in ("CombinedData", "DailyChallenge"))
        return {
            f"backend/{combined['databasePath']}": {combined["pathSplitData"]: {
                str(combined["myServerPathId"]): cells(self.combined, combined)}},
            f"backend/{challenge['databasePath']}": {challenge["pathSplitData"]: cells(self.calendar.text, challenge)}}
