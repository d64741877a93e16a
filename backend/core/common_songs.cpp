/*
 * Keeps one packed copy of the songs that all players get and weaves each reader's differences
 * into it without packing the shared part again. Get hands out the current copy or has Pack make
 * one, for which Packer reads and compresses the songs in small groups. With then merges the copy
 * with a reader's own songs, and Weaver strings together ranges of the shared bytes and short
 * texts of the reader's. This rests on two rules: songs are sorted by Values::PlaceOf, and each
 * adds exactly two pieces to the copy.
 */
#include "backend/core/common_songs.h"

#include "backend/core/songs.h"

namespace BackendParts {

namespace {
constexpr int64_t CopyLife = 10 * Ticks::Minute, NewestSongs = 300;
constexpr size_t SongsAtOnce = 20;  // in memory, while they are packed

struct PackedSong {
    std::string author, version, likes;
    PackedText text;
};
using PackedSongs = std::map<std::string, PackedSong>;

std::string Named(std::string_view key, std::string_view json) {
    return boost::json::serialize(boost::json::string_view(key)).append(":").append(json);
}

// The fields that a reader's own like changes stand last.
std::string LastFields(const Values::Object& fields, bool isLastSong) {
    // Turns {"likes":"5"} into ,"likes":"5"} so that it continues an object left open. Some other
    // field has to stand before it. The comma at the end leads to the next song and is left out
    // behind the last.
    std::string json = Values::InOrder(fields);
    json.front() = ',';
    return json.append(isLastSong ? "" : ",");
}

PackedSong Packed(const std::string& key, Value song, std::string version) {
    PackedSong packed{Values::Text(song, "userId"), std::move(version), Values::Text(song, "likes")};
    song.as_object().erase("likes");
    std::string fields = Named(key, Values::InOrder(song));
    // Without its closing brace, the song stays open for the second piece: "key":{…fields and then
    // ,"likes":"5"}, with the comma. With can so replace the end and keep the large first piece.
    fields.pop_back();
    packed.text.Add(fields);
    packed.text.Add(LastFields({{"likes", packed.likes}}, false));
    return packed;
}

// Adds songs in their order, up to so many bytes of text in all. Gives whether there was room for each.
class Packer {
public:
    Packer(Transactor& transactor, PackedSongs& songs) : m_Transactor(transactor), m_Songs(songs) {}

    bool Add(std::span<const std::string> keys, size_t mostBytes) {
        for (; !keys.empty(); keys = keys.subspan(std::min(SongsAtOnce, keys.size()))) {
            const auto some = keys.first(std::min(SongsAtOnce, keys.size()));
            Value found;
            std::map<std::string, std::string> versions;
            // Songs and versions are read in one transaction, so that they belong together; the
            // slow packing happens after it.
            m_Transactor.Read([&](Visit& visit) {
                found = Songs::ReadEach(visit, some);
                versions = Songs::VersionsOf(visit, found);
            });
            for (const std::string& key : some) {
                // The newest songs may be among the most liked ones already, and a song may have
                // been removed since the ranking was read.
                if (m_Songs.contains(key) || Values::Child(found, key).is_null()) continue;
                PackedSong song = Packed(key, Values::Child(found, key), versions[key]);
                // The first song that does not fit ends it all, even if a smaller one behind it
                // would.
                if (m_Bytes + song.text.Size() > mostBytes) return false;
                m_Bytes += song.text.Size();
                m_Songs.emplace(key, std::move(song));
                m_Order.push_back(key);
            }
        }
        return true;
    }

    void Shorten(size_t mostSongs, size_t mostBytes) {
        // Takes songs from the end of the order in which they were added, which are the least
        // liked when Pack calls this.
        for (; m_Order.size() > mostSongs || m_Bytes > mostBytes; m_Order.pop_back()) {
            m_Bytes -= m_Songs.extract(m_Order.back()).mapped().text.Size();
        }
    }

private:
    Transactor& m_Transactor;
    PackedSongs& m_Songs;
    std::vector<std::string> m_Order;
    size_t m_Bytes = 0;
};
}  // namespace

const CommonSongs::Copy::Song* CommonSongs::Copy::Find(std::string_view song) const {
    const auto place =
        std::ranges::lower_bound(m_Songs, Values::PlaceOf(song), {}, [](const Song& each) { return Values::PlaceOf(each.key); });
    // The search finds the first song at or behind that place, so the key itself has to be
    // compared, too. The pointer leads into the copy and lasts no longer than it.
    return place != m_Songs.end() && place->key == song ? &*place : nullptr;
}

bool CommonSongs::Copy::HasVersion(std::string_view song, std::string_view version) const {
    const Song* known = Find(song);
    return known && known->version == version;
}

void CommonSongs::Copy::Add(Song song, const PackedText& text) {
    m_Songs.push_back(std::move(song));
    for (const PackedText::Piece& piece : text.Pieces()) {
        m_Bytes->append(piece.bytes);
        // Marks are running totals at the borders between pieces: the packed bytes, the unpacked
        // size and the checksum of everything so far. Song n lies between marks 2n and 2n + 2,
        // with its likes from 2n + 1 on.
        const Mark& last = m_Marks.back();
        m_Marks.push_back(
            {m_Bytes->size(), last.size + piece.size, PackedText::JoinedChecksum(last.checksum, piece.checksum, piece.size)});
    }
}

PackedText::Piece CommonSongs::Copy::Between(size_t first, size_t last) const {
    const Mark &from = m_Marks[first], &to = m_Marks[last];
    const size_t size = to.size - from.size;
    // Both checksums start at the beginning of the copy; joining them once more cancels the part
    // before the range, so its bytes need not be read. The owner keeps the bytes alive when a
    // newer copy has replaced this one.
    return {.owner = m_Bytes,
            .bytes = std::string_view(*m_Bytes).substr(from.bytes, to.bytes - from.bytes),
            .size = size,
            .checksum = PackedText::JoinedChecksum(from.checksum, to.checksum, size)};
}

// Puts a text together of the copy's pieces, which stay as they are, and of the reader's own.
class CommonSongs::Copy::Weaver {
public:
    explicit Weaver(const Copy& copy) : m_Copy(copy) {}

    void AddCommon(size_t from, size_t to) {  // by their marks
        // A range that starts where the last one ended only lengthens it: 0 to 1, 1 to 2 and 2 to
        // 3 become the one piece 0 to 3. A gap, or own text in between, closes what was open
        // first.
        if (from != m_Last || !m_Own.empty()) Finish();
        if (m_First == m_Last) m_First = from;
        m_Last = to;
    }
    void AddOwn(std::string_view json) {
        if (m_First < m_Last) Finish();
        m_Own += json;
    }
    PackedText& Finish() {
        if (m_First < m_Last) m_Text.Add(m_Copy.Between(m_First, m_Last));
        if (!m_Own.empty()) m_Text.Add(std::exchange(m_Own, ""));
        m_First = m_Last = 0;
        return m_Text;
    }

private:
    const Copy& m_Copy;
    PackedText m_Text;
    std::string m_Own;
    size_t m_First = 0, m_Last = 0;  // there is either such a part or an own one
};

// Numbers of common songs, and behind those the reader's own keys; small, since every start needs them all.
std::vector<uint32_t> CommonSongs::Copy::Merged(std::span<const std::string_view> ownKeys, const PersonalSongs& personal) const {
    std::vector<uint32_t> entries;
    entries.reserve(m_Songs.size() + ownKeys.size());
    size_t next = 0;
    for (const Song& song : m_Songs) {
        // Both lists are sorted alike, so one pass merges them. With three common songs, the
        // reader's own keys get the numbers 3, 4 and so on. An own song with the key of a common
        // one goes in here, and the common one is then skipped below.
        while (next < ownKeys.size() && Values::PlaceOf(ownKeys[next]) <= Values::PlaceOf(song.key))
            entries.push_back(m_Songs.size() + next++);
        // An own song that has no end here was changed or removed.
        const bool isOutdated = std::ranges::count(personal.ownIds, song.author) > 0 && !personal.ends.contains(song.key);
        if (!isOutdated && !personal.songs.contains(song.key) && !personal.removed.contains(song.key))
            entries.push_back(&song - m_Songs.data());
    }
    while (next < ownKeys.size()) entries.push_back(m_Songs.size() + next++);
    return entries;
}

PackedText CommonSongs::Copy::With(const PersonalSongs& personal) const {
    std::vector<std::string_view> ownKeys;
    for (const auto& [key, song] : personal.songs) ownKeys.push_back(key);
    std::ranges::sort(ownKeys, {}, Values::PlaceOf);
    const std::vector<uint32_t> entries = Merged(ownKeys, personal);
    if (entries.empty()) return {};

    Weaver weaver(*this);
    weaver.AddOwn("{");
    for (const uint32_t& entry : entries) {
        // Entries are compared by address, which tells the last one without a counter.
        const bool isLast = &entry == &entries.back();
        if (entry >= m_Songs.size()) {
            const std::string key(ownKeys[entry - m_Songs.size()]);
            weaver.AddOwn(Named(key, Values::InOrder(personal.songs.at(key))).append(isLast ? "" : ","));
            continue;
        }
        const Song& song = m_Songs[entry];
        const auto end = personal.ends.find(song.key);
        // If a reader likes the second of three common songs, the pieces are "{", marks 0 to 3,
        // the own end of the second, marks 4 to 5, and the own end of the third with "}".
        weaver.AddCommon(2 * entry, 2 * entry + 1);
        if (end != personal.ends.end()) {
            weaver.AddOwn(LastFields(end->second, isLast));
        } else if (isLast) {
            // The shared end has a comma behind it, which would break the JSON after the last
            // song, so this end is written anew.
            weaver.AddOwn(LastFields({{"likes", song.likes}}, isLast));
        } else {
            weaver.AddCommon(2 * entry + 1, 2 * entry + 2);
        }
    }
    weaver.AddOwn("}");
    return weaver.Finish();
}

// While one thread packs a new copy, the others go on with the last one.
std::shared_ptr<const CommonSongs::Copy> CommonSongs::Get() {
    const auto isFresh = [now = m_Transactor.Settings().now()](const std::shared_ptr<const Copy>& copy) {
        // A copy that seems to come from the future, because the clock was set back, counts as
        // old; it could otherwise stay for far longer than its ten minutes.
        return copy && now >= copy->m_PackedAt && now < copy->m_PackedAt + CopyLife;
    };
    std::shared_ptr<const Copy> copy = m_Copy;
    if (isFresh(copy)) return copy;
    std::unique_lock lock(m_Packing, std::try_to_lock);
    // An old copy is better than waiting. Only a caller that finds none at all waits for the lock.
    if (!lock && copy) return copy;
    if (!lock) lock.lock();
    copy = m_Copy;
    if (!isFresh(copy)) m_Copy = copy = Pack();
    return copy;
}

std::shared_ptr<const CommonSongs::Copy> CommonSongs::Pack() {
    const auto& limits = m_Transactor.Settings().limits;
    const size_t most = limits.songsForAll, bytes = limits.songBytesForAll;
    const auto copy = std::make_shared<Copy>();
    copy->m_PackedAt = m_Transactor.Settings().now();
    std::vector<std::string> liked, newest;
    m_Transactor.Read([&](Visit& visit) {
        // One more than allowed is asked for, to learn whether there are too many: with a limit of
        // 2000, a 2001st song means that just the first 1000 are kept and up to 300 of the newest
        // join them.
        liked = Songs::Ranked(visit, SideRow::SongsByLikes, most + 1);
        newest = Songs::Ranked(visit, SideRow::SongsByTime, std::min<int64_t>(NewestSongs, most / 4));
    });

    PackedSongs songs;
    Packer packer(m_Transactor, songs);
    const bool isAll = liked.size() <= most;
    if (!isAll) liked.resize(most / 2);
    if (!packer.Add(liked, bytes) || !isAll) {
        // If the bytes ran out first, the most liked songs give back a quarter of them. Otherwise
        // no room would be left for the newest.
        packer.Shorten(most / 2, bytes / 4 * 3);  // so that new songs are heard of, too
        packer.Add(newest, bytes);
    }
    std::vector<std::string> keys;
    size_t packedBytes = 0;
    for (const auto& [key, song] : songs) {
        keys.push_back(key);
        for (const PackedText::Piece& piece : song.text.Pieces()) packedBytes += piece.bytes.size();
    }
    // The map is in plain text order, but Find and Merged need the order of PlaceOf.
    std::ranges::sort(keys, {}, Values::PlaceOf);
    copy->m_Bytes->reserve(packedBytes);
    for (const std::string& key : keys) {
        // Each song leaves the map as it is copied, so that its packed bytes are not held twice
        // for long.
        PackedSong song = std::move(songs.extract(key).mapped());
        copy->Add({key, std::move(song.author), std::move(song.version), std::move(song.likes)}, song.text);
    }
    return copy;
}

}  // namespace BackendParts
