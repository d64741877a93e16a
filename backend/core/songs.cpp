/*
 * Checks what players write to published songs, and keeps the rows beside the tree from which
 * songs are found by author, time, likes and liker. The Check functions run before a write and may
 * refuse or amend it; the Keep functions then bring those rows in step. The reading functions
 * start from these rows and fetch the songs that they name. A like takes two steps: the player's
 * entry is written under the song, and CountLike then adds it to the total and ranks the song
 * anew.
 */
#include "backend/core/songs.h"

#include "backend/core/checks.h"
#include "backend/core/codes.h"
#include "backend/core/name_rule.h"

namespace BackendParts {

namespace {
constexpr size_t VersionLength = 8, LargestLikedPart = 4 << 20;
constexpr int64_t LargestSong = 256 << 10, MostBars = 64, TimeSignatures = 2, MostRanked = 100, MostRemoved = 1000;
constexpr int64_t UnlikedSongLife = 3 * Ticks::Day, RemovalLife = Ticks::Hour;  // longer than any copy of the common songs
constexpr const char* Root = "publishedSongs";

int64_t Number(const Value& song, std::string_view field) { return Values::Whole(Values::Child(song, field)).value_or(0); }
int64_t LikesOf(const Visit& visit, const std::string& song) {
    return Values::Whole(visit.Nodes().ReadOwn(Path{Root, song, "likes"})).value_or(0);
}

// In the order of bytes, the larger number comes first.
std::string Descending(int64_t number) {
    // 0 gives 18446744073709551615 and 5 gives 18446744073709551610, so five likes sort before
    // none. Byte order equals number order only among texts of one length; likes and today's ticks
    // all leave 20 digits. A negative number counts as 0.
    return std::to_string(std::numeric_limits<uint64_t>::max() - std::max<int64_t>(number, 0));
}

// Songs with equal likes are sorted by name. The \x01 ends the name and is below any printable
// character, so "Ab" comes before "Abc". The song's own key at the end keeps two songs of one name
// apart.
std::string RankKey(const std::string& song, const Value& fields, int64_t likes) {
    return SideRow::Key(SideRow::SongsByLikes, Descending(likes) + Values::Text(fields, "songName") + "\x01", song);
}

// The song's row in SongIds remembers under which key it is ranked, whoever has changed the likes since.
void Rank(const Visit& visit, const std::string& song, const Value& fields) {
    const int64_t likes = LikesOf(visit, song);
    const std::string key = RankKey(song, fields, likes);
    Value& known = visit.rows.Edit(SideRow::Key(SideRow::SongIds, Values::Text(fields, "uniqueId")));
    // The old key must go before the new one is put: where both are the same, the other order
    // would take the song out of the ranking.
    if (const std::string old = Values::Text(known, "rank"); !old.empty()) visit.rows.Put(old, nullptr);
    known = Values::Object{{"song", song}, {"rank", key}, {"likes", likes}};
    visit.rows.Put(key, true);
}

// A null mark takes the rows out, any other puts them in. In SongsBy the mark is also the song's
// version, which VersionsOf and Personal read.
void Index(const Visit& visit, const std::string& song, const Value& fields, const Value& mark) {
    if (fields.is_null()) return;
    visit.rows.Put(SideRow::Key(SideRow::SongsBy, Values::Text(fields, "userId"), song), mark);
    visit.rows.Put(SideRow::Key(SideRow::SongsByTime, Descending(Number(fields, "publishedTimestamp")), song), mark);
}

// Takes the song out of the ranking and leaves only its author and likes under the unique id, so
// that the author can publish it again without losing them. The likes come from this row, because
// the song's own node may be gone by now. Without likes nothing is remembered, and the id is free
// for anybody.
void RememberLikes(const Visit& visit, const Value& fields) {
    Value& known = visit.rows.Edit(SideRow::Key(SideRow::SongIds, Values::Text(fields, "uniqueId")));
    if (const std::string rank = Values::Text(known, "rank"); !rank.empty()) visit.rows.Put(rank, nullptr);
    const int64_t likes = Number(known, "likes");
    known = likes ? Value(Values::Object{{"author", Values::Text(fields, "userId")}, {"likes", likes}}) : Value();
}

// Two honest players may have come to one name without a line. Then the songs of the second bear a number, too.
void KeepNamesApart(Change& change) {
    const Visit& visit = change.visit;
    const std::string name = Values::Text(change.after, "userName");
    // A name that nobody holds, or that one of the caller's own ids holds, is not another's.
    const auto isOthers = [&](const std::string& artist) {
        const std::string key = SideRow::Key(SideRow::NameHolders, NameRule::PlayerKey(artist));
        visit.rows.Fetch({}, {key});
        return !visit.rows.Get(key).is_null() && !visit.caller.Owns(Values::Text(visit.rows.Get(key)));
    };
    std::string own = name;
    // If others hold "Kim" and "Kim 2", the song gets "Kim 3".
    for (int number = 2; isOthers(own); ++number) own = name + " " + std::to_string(number);
    if (own != name) change.Amend("userName", Value(own));
}

// The form comes first, because the later steps read the fields as texts. The amendments come
// last, so that the checks see what the client has sent and the server's values replace it
// afterwards.
void CheckNewSong(Change& change) {
    using namespace Checks;
    const Visit& visit = change.visit;
    const Value& song = change.after;
    Form(
        change.HasOnlyTexts("uniqueId|userId|userName|songName|songGenre|jsonMainData|jsonTracksData|mapLevelCount|"
                            "songDifficulty|autoRemoveTimer|publishedTimestamp|serverPath"));
    Form(Values::Text(song, "serverPath") == change.Key() && IsValidBackendKey(Values::Text(song, "uniqueId")));
    Allow(Values::Text(song, "userId") == visit.caller.userId);
    int64_t size = 0;
    // Adds up the bytes of all values, without the field names. The limit is 256 << 10 = 262144.
    for (const auto& field : song.get_object()) size += std::ssize(field.value().get_string());
    Allow(size <= LargestSong, "the song is too large");

    // Settings that can't be parsed become null and fail below: the bars then count as 0 and the
    // time signature as -1. It needs -1 because 0 is a valid one, while bars start at 1.
    const Value settings = Values::Parse(Values::Text(song, "jsonMainData")).value_or(nullptr);
    const int64_t bars = Number(settings, "songLengthBars");
    const int64_t time = Values::Whole(Values::Child(settings, "timeSignature")).value_or(-1);
    Form(bars >= 1 && bars <= MostBars && time >= 0 && time < TimeSignatures && !Values::Text(song, "jsonTracksData").empty());
    Decent(visit.names.Allows(Values::Text(song, "userName")) && visit.names.Allows(Values::Text(song, "songName")));

    // Likes hang on the unique id, so nobody may take another song's.
    const Value known = visit.rows.Get(SideRow::Key(SideRow::SongIds, Values::Text(song, "uniqueId")));
    // A song that is still published has no author in this row, as Rank writes none. Only after a
    // removal does RememberLikes leave one, and then that player may use the id again.
    Allow(known.is_null() || visit.caller.Owns(Values::Text(known, "author")), "it exists already");
    const BackendLimits& limits = visit.settings.limits;
    // The number of songs is limited by player, the bytes by network. When the first is used up,
    // the second isn't charged.
    Require(visit.Spend("songs/" + visit.caller.userId, limits.newSongs) &&
                visit.Spend("songBytes/" + visit.network, limits.megabytesOfSongs.Times(1 << 20), size),
            BackendError::TooManyTries);
    // No more keys than the limit are asked for, which is enough to tell that it is reached: with
    // a limit of 50, 50 keys refuse the song and 49 let it pass.
    const auto published = visit.rows.KeysBelow(SideRow::Key(SideRow::SongsBy, visit.caller.userId), limits.songsOfAuthor);
    Require(std::ssize(published) < limits.songsOfAuthor, "so many songs are published already");
    KeepNamesApart(change);
    // The likes of an earlier publication under this unique id come back; a new id starts at 0.
    change.Amend("likes", Value(std::to_string(Number(known, "likes"))));
    for (const char* field : {"autoRemoveTimer", "publishedTimestamp"}) change.Amend(field, Value(std::to_string(visit.Now())));
}

// Asks for the likes of all the songs at once, ahead of the single LikesOf calls.
void FetchLikes(const Visit& visit, std::span<const std::string> songs) {
    std::vector<std::string> keys;
    for (const std::string& song : songs) keys.push_back(visit.Nodes().KeyOfRecord(Path{Root, song, "likes"}));
    visit.rows.Fetch({}, std::move(keys));
}
}  // namespace

// Once published, a song can only get another artist name or move to the id that the caller uses
// now, for example from an older id of the same player. The name is checked only if it was
// written, so a move alone leaves it as it is.
void Checks::Song(Change& change) {
    if (change.IsNew()) return CheckNewSong(change);
    const Caller& caller = change.visit.caller;
    Allow(caller.Owns(Values::Text(change.before, "userId")) && change.TouchesOnly("userName|userId"), "it exists already");
    Allow(!change.touched.contains("userId") || Values::Text(change.after, "userId") == caller.userId);
    Form(change.HasOnlyTexts("*"));
    if (!change.touched.contains("userName")) return;
    Decent(change.visit.names.Allows(Values::Text(change.after, "userName")));
    KeepNamesApart(change);
}

// The old rows go before the new ones come, because with the same author and time they have the
// same keys. RememberLikes must run before Rank for the same reason: both write the row of the
// unique id, and a song that stays needs the one from Rank. Written likes count as a change even
// though the fields are equal, and give the song a new version.
void Checks::KeepSong(Change& change) {
    const Visit& visit = change.visit;
    if (change.before == change.after && !change.touched.contains("likes")) return;
    Index(visit, change.Key(), change.before, nullptr);
    Index(visit, change.Key(), change.after, Value(Codes::Random(VersionLength)));
    if (!change.IsNew()) RememberLikes(visit, change.before);
    if (change.IsGone()) visit.rows.Put(SideRow::Key(SideRow::RemovedSongs, change.Key()), Value(visit.Now()), RemovalLife);
    if (!change.IsGone()) Rank(visit, change.Key(), change.after);
}

// The path is publishedSongs, song, playerLikes, id, so path[1] is the song. Taking a like back
// needs no song, so entries of a removed one can still go.
void Checks::Like(Change& change) {
    Form(change.IsGone() || Values::Text(change.after) == "1");
    Allow(change.IsGone() || change.visit.Nodes().Exists(Path{Root, change.path[1], "uniqueId"}), "there is no such song");
}

void Checks::KeepLike(Change& change) {
    // Both are true if there was nothing and is nothing, both false if an entry was overwritten.
    // In either case the player's list stays the same.
    if (change.IsNew() == change.IsGone()) return;
    change.visit.rows.Put(SideRow::Key(SideRow::LikedBy, change.Key(), change.path[1]), change.IsGone() ? Value() : Value(true));
}

Value Songs::ReadEach(const Visit& visit, std::span<const std::string> songs) {
    std::vector<std::string> keys;
    for (const std::string& song : songs) keys.push_back(visit.Nodes().KeyOfRecord(Path{Root, song}));
    visit.rows.Fetch({}, std::move(keys));
    FetchLikes(visit, songs);
    Value found;
    for (const std::string& song : songs) {
        Value fields = visit.Nodes().ReadOwn(Path{Root, song});
        // A song that isn't there is left out, so the result may hold fewer songs than were asked
        // for.
        if (!fields.is_object()) continue;
        fields.get_object()["likes"] = std::to_string(LikesOf(visit, song));
        Values::Put(found, Path{song}, std::move(fields));
    }
    return found;
}

std::map<std::string, std::string> Songs::VersionsOf(const Visit& visit, const Value& songs) {
    std::vector<std::string> keys;
    // The author is part of the key, so the songs must come with their fields.
    for (const auto& [song, fields] : Values::Children(songs))
        keys.push_back(SideRow::Key(SideRow::SongsBy, Values::Text(fields, "userId"), song));
    visit.rows.Fetch({}, keys);
    std::map<std::string, std::string> versions;
    for (const std::string& key : keys) versions[key.substr(key.rfind('/') + 1)] = Values::Text(visit.rows.Get(key));
    return versions;
}

// Gives what the caller needs besides the common copy: whole songs that the copy lacks or has in
// an older version, only the likes for those that it has, and the songs to drop from it.
PersonalSongs Songs::Personal(const Visit& visit, const CommonSongs::Copy& common) {
    PersonalSongs personal{.ownIds = visit.caller.ownIds};
    for (const std::string& song : visit.rows.KeysBelow(std::string(SideRow::RemovedSongs), MostRemoved)) {
        const auto removedAt = Values::Whole(visit.rows.Get(SideRow::Key(SideRow::RemovedSongs, song)));
        // A song removed before the copy was packed isn't in it, so only later removals are named.
        if (removedAt >= common.PackedAt()) personal.removed.insert(song);
    }
    size_t size = 0;
    const auto add = [&](std::span<const std::string> songs) {
        const Value found = ReadEach(visit, songs);
        for (const auto& [key, song] : Values::Children(found)) {
            size += Values::InOrder(song).size();
            personal.songs.emplace(key, song);
        }
    };
    std::vector<std::string> changed, listed;     // the first are own songs, the others own or liked ones
    std::map<std::string, Values::Object> likes;  // the own ids, by song
    for (const std::string& id : visit.caller.ownIds) {
        const std::string own = SideRow::Key(SideRow::SongsBy, id);
        for (const std::string& song : visit.rows.KeysBelow(own)) {
            const std::string version = Values::Text(visit.rows.Get(SideRow::Key(own, song)));
            (common.HasVersion(song, version) ? listed : changed).push_back(song);
        }
        for (const std::string& song : visit.rows.KeysBelow(SideRow::Key(SideRow::LikedBy, id))) {
            // A song that two of the caller's ids like is listed once here, with both entries in
            // `likes`.
            if (likes[song].empty()) listed.push_back(song);
            likes[song][id] = "1";
        }
    }
    add(changed);
    FetchLikes(visit, listed);

    // The own songs added so far are not limited. The 4 MiB are for those that follow, and as the
    // size is compared before a song is added, the last one may go beyond them.
    const size_t mostBytes = size + LargestLikedPart;
    for (const std::string& song : listed) {
        const bool isCommon = common.Has(song) && !personal.removed.contains(song);
        if (!isCommon && !personal.songs.contains(song) && size < mostBytes) add({&song, 1});
        const auto known = personal.songs.find(song);
        // Neither in the copy nor added: the song is gone or came after the limit.
        if (known == personal.songs.end() && !isCommon) continue;
        Values::Object& fields = known == personal.songs.end() ? personal.ends[song] : known->second.as_object();
        fields["likes"] = std::to_string(LikesOf(visit, song));
        if (!likes[song].empty()) fields["playerLikes"] = likes[song];
    }
    return personal;
}

Value Songs::Read(const Visit& visit, const std::string& song) {
    Value found = ReadEach(visit, {&song, 1});
    for (const std::string& id : visit.caller.ownIds) {
        Values::Put(found, Path{song, "playerLikes", id}, visit.Nodes().ReadOwn(Path{Root, song, "playerLikes", id}));
    }
    return Values::Child(found, song);
}

std::vector<std::string> Songs::Ranked(const Visit& visit, std::string_view ranking, int64_t count) {
    std::vector<std::string> songs = visit.rows.KeysBelow(std::string(ranking), count);
    for (std::string& key : songs) key.erase(0, key.rfind('/') + 1);
    return songs;
}

std::vector<std::pair<std::string, int64_t>> Songs::Top(const Visit& visit, int64_t count) {
    std::vector<std::pair<std::string, int64_t>> top;
    // Asking for 250 gives at most 100, and a negative count gives none.
    for (const std::string& song : Ranked(visit, SideRow::SongsByLikes, std::clamp<int64_t>(count, 0, MostRanked))) {
        top.emplace_back(song, LikesOf(visit, song));
    }
    return top;
}

// The sign tells which entries to look for: +1 needs one that exists and isn't counted, -1 one
// that is counted and no longer exists. At most one is handled per call, so a player who likes a
// song under two ids needs two calls. If none fits, the total comes back unchanged. CountedLikes
// goes by unique id, so a song published again doesn't count the same entry twice.
int64_t Songs::CountLike(const Visit& visit, const std::string& song, int64_t amount) {
    Allow(amount == 1 || amount == -1);
    const Value fields = visit.Nodes().ReadOwn(Path{Root, song});
    Require(!fields.is_null(), "there is no such song");
    const bool isLike = amount > 0;
    for (const std::string& id : visit.caller.ownIds) {
        const std::string counted = SideRow::Key(SideRow::CountedLikes, Values::Text(fields, "uniqueId"), id);
        const bool isCounted = !visit.rows.Get(counted).is_null();
        if (isCounted == isLike || visit.Nodes().Exists(Path{Root, song, "playerLikes", id}) != isLike) continue;
        visit.rows.Put(counted, isLike ? Value(true) : Value());
        visit.Nodes().Write(Path{Root, song, "likes"},
                            Value(std::to_string(std::max<int64_t>(0, LikesOf(visit, song) + amount))));
        // Only after the write, because Rank reads the likes again for the new key.
        Rank(visit, song, fields);
        break;
    }
    return LikesOf(visit, song);
}

std::vector<std::string> Songs::Unliked(const Visit& visit) {
    std::vector<std::string> songs;
    for (const std::string& key : visit.rows.KeysBelow(std::string(SideRow::SongsByLikes))) {
        // The key tells cheaply which songs were ranked without likes. It may be behind the real
        // number, so the likes are read again below.
        if (!key.starts_with(Descending(0))) continue;
        const std::string song = key.substr(key.rfind('/') + 1);
        // The field holds the time of publishing, not the time left. A missing one counts as 0 and
        // thus as long past.
        const int64_t published = Number(visit.Nodes().ReadOwn(Path{Root, song}), "autoRemoveTimer");
        if (published <= visit.Now() - UnlikedSongLife && LikesOf(visit, song) == 0) songs.push_back(song);
    }
    return songs;
}

}  // namespace BackendParts
