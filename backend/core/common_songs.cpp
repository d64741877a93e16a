#include "backend/core/common_songs.h"

#include "backend/core/songs.h"

namespace BackendParts {

namespace {
constexpr int64_t CopyLife = 10 * Ticks::Minute, NewestSongs = 300;
constexpr size_t SongsAtOnce = 20;  // in memory, while they are packed

struct PackedSong {
    std::string author, likes;
    PackedText text;
};
using PackedSongs = std::map<std::string, PackedSong>;

std::string Named(std::string_view key, std::string_view json) {
    return boost::json::serialize(boost::json::string_view(key)).append(":").append(json);
}

// The fields that a reader's own like changes stand last.
std::string LastFields(const Values::Object& fields, bool isLastSong) {
    std::string json = Values::InOrder(fields);
    json.front() = ',';
    return json.append(isLastSong ? "" : ",");
}

PackedSong Packed(const std::string& key, Value song) {
    PackedSong packed{Values::Text(song, "userId"), Values::Text(song, "likes")};
    song.as_object().erase("likes");
    std::string fields = Named(key, Values::InOrder(song));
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
            const Value found = Read(keys.first(std::min(SongsAtOnce, keys.size())));
            for (const std::string& key : keys.first(std::min(SongsAtOnce, keys.size()))) {
                if (m_Songs.contains(key) || Values::Child(found, key).is_null()) continue;
                PackedSong song = Packed(key, Values::Child(found, key));
                if (m_Bytes + song.text.Size() > mostBytes) return false;
                m_Bytes += song.text.Size();
                m_Songs.emplace(key, std::move(song));
                m_Order.push_back(key);
            }
        }
        return true;
    }

    void Shorten(size_t mostSongs, size_t mostBytes) {
        for (; m_Order.size() > mostSongs || m_Bytes > mostBytes; m_Order.pop_back()) {
            m_Bytes -= m_Songs.extract(m_Order.back()).mapped().text.Size();
        }
    }

private:
    Value Read(std::span<const std::string> keys) {
        Value found;
        m_Transactor.Read([&](Visit& visit) { found = Songs::ReadEach(visit, keys); });
        return found;
    }

    Transactor& m_Transactor;
    PackedSongs& m_Songs;
    std::vector<std::string> m_Order;
    size_t m_Bytes = 0;
};
}  // namespace

bool CommonSongs::Copy::Has(std::string_view song) const {
    const auto place =
        std::ranges::lower_bound(m_Songs, Values::PlaceOf(song), {}, [](const Song& each) { return Values::PlaceOf(each.key); });
    return place != m_Songs.end() && place->key == song;
}

void CommonSongs::Copy::Add(Song song, const PackedText& text) {
    m_Songs.push_back(std::move(song));
    for (const PackedText::Piece& piece : text.Pieces()) {
        m_Bytes->append(piece.bytes);
        const Mark& last = m_Marks.back();
        m_Marks.push_back(
            {m_Bytes->size(), last.size + piece.size, PackedText::JoinedChecksum(last.checksum, piece.checksum, piece.size)});
    }
}

PackedText::Piece CommonSongs::Copy::Between(size_t first, size_t last) const {
    const Mark &from = m_Marks[first], &to = m_Marks[last];
    const size_t size = to.size - from.size;
    return {.owner = m_Bytes,
            .bytes = std::string_view(*m_Bytes).substr(from.bytes, to.bytes - from.bytes),
            .size = size,
            .checksum = PackedText::JoinedChecksum(from.checksum, to.checksum, size)};
}

PackedText CommonSongs::Copy::With(const PersonalSongs& personal) const {
    struct Entry {
        std::string_view key;
        size_t index;  // among the common songs, or past them
    };
    std::vector<Entry> entries;
    for (size_t index = 0; index < m_Songs.size(); ++index) {
        const Song& song = m_Songs[index];
        const bool isOwn = std::ranges::count(personal.ownIds, song.author) > 0;  // if it's still published, it comes anew
        if (!isOwn && !personal.songs.contains(song.key) && !personal.removed.contains(song.key))
            entries.push_back({song.key, index});
    }
    for (const auto& [key, song] : personal.songs) entries.push_back({key, m_Songs.size()});
    std::ranges::sort(entries, {}, [](const Entry& entry) { return Values::PlaceOf(entry.key); });
    if (entries.empty()) return {};

    PackedText text;
    std::string own = "{";
    size_t first = 0, last = 0;  // the marks around what is taken as it is
    const auto takeCommon = [&](size_t from, size_t to) {
        if (own.empty() && from == last) return void(last = to);
        if (first < last) text.Add(Between(first, last));
        if (!own.empty()) text.Add(std::exchange(own, ""));
        first = from;
        last = to;
    };
    const auto takeOwn = [&](std::string_view json) {
        if (first < last) text.Add(Between(first, last));
        first = last = 0;
        own += json;
    };
    for (const Entry& entry : entries) {
        const bool isLast = &entry == &entries.back();
        if (entry.index == m_Songs.size()) {
            takeOwn(Named(entry.key, Values::InOrder(personal.songs.at(std::string(entry.key)))).append(isLast ? "" : ","));
            continue;
        }
        const auto liked = personal.ends.find(std::string(entry.key));
        takeCommon(2 * entry.index, 2 * entry.index + 1);
        if (liked != personal.ends.end()) {
            takeOwn(LastFields(liked->second, isLast));
        } else if (isLast) {
            takeOwn(LastFields({{"likes", m_Songs[entry.index].likes}}, isLast));
        } else {
            takeCommon(2 * entry.index + 1, 2 * entry.index + 2);
        }
    }
    takeOwn("}");
    text.Add(own);
    return text;
}

// While one thread packs a new copy, the others go on with the last one.
std::shared_ptr<const CommonSongs::Copy> CommonSongs::Get() {
    const auto isFresh = [now = m_Transactor.Settings().now()](const std::shared_ptr<const Copy>& copy) {
        return copy && now >= copy->m_PackedAt && now < copy->m_PackedAt + CopyLife;
    };
    std::shared_ptr<const Copy> copy = m_Copy;
    if (isFresh(copy)) return copy;
    std::unique_lock lock(m_Packing, std::try_to_lock);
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
        liked = Songs::Ranked(visit, SideRow::SongsByLikes, most + 1);
        newest = Songs::Ranked(visit, SideRow::SongsByTime, std::min<int64_t>(NewestSongs, most / 4));
    });

    PackedSongs songs;
    Packer packer(m_Transactor, songs);
    const bool isAll = liked.size() <= most;
    if (!isAll) liked.resize(most / 2);
    if (!packer.Add(liked, bytes) || !isAll) {
        packer.Shorten(most / 2, bytes / 4 * 3);  // so that new songs are heard of, too
        packer.Add(newest, bytes);
    }
    std::vector<std::string_view> keys;
    for (const auto& [key, song] : songs) keys.push_back(key);
    std::ranges::sort(keys, {}, Values::PlaceOf);
    for (const std::string_view key : keys) {
        PackedSong& song = songs.at(std::string(key));
        copy->Add({std::string(key), std::move(song.author), std::move(song.likes)}, song.text);
    }
    copy->m_Bytes->shrink_to_fit();
    return copy;
}

}  // namespace BackendParts
