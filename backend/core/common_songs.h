#pragma once

#include <atomic>

#include "backend/core/packed_text.h"
#include "backend/core/transactor.h"

namespace BackendParts {

// What a reader gets beside the common part, or in its place.
struct PersonalSongs {
    std::map<std::string, Value> songs;          // new or changed ones of its own, and those it likes beyond the common part
    std::map<std::string, Values::Object> ends;  // of other songs of its own, and of those it likes: their last fields
    std::set<std::string> removed;
    std::vector<std::string> ownIds;
};

// The published songs that everybody gets: all of them, or where they are too many the most liked and the newest. They are
// packed once in ten minutes, and all answers share that copy.
class CommonSongs {
public:
    class Copy {
    public:
        int64_t PackedAt() const { return m_PackedAt; }
        bool Has(std::string_view song) const { return Find(song) != nullptr; }
        bool HasVersion(std::string_view song, std::string_view version) const;
        PackedText With(const PersonalSongs& personal) const;  // one JSON object

    private:
        friend class CommonSongs;
        class Weaver;
        struct Song {
            std::string key, author, version, likes;
        };
        struct Mark {  // in the packed bytes, and in the text before it
            size_t bytes = 0, size = 0;
            uint32_t checksum = 0;
        };

        const Song* Find(std::string_view song) const;
        void Add(Song song, const PackedText& text);
        std::vector<uint32_t> Merged(std::span<const std::string_view> ownKeys, const PersonalSongs& personal) const;
        PackedText::Piece Between(size_t first, size_t last) const;  // of the marks

        int64_t m_PackedAt = 0;
        std::vector<Song> m_Songs;  // in the order of their keys
        std::shared_ptr<std::string> m_Bytes = std::make_shared<std::string>();
        std::vector<Mark> m_Marks{{}};  // two for each song: before its last fields, and behind them
    };

    explicit CommonSongs(Transactor& transactor) : m_Transactor(transactor) {}

    std::shared_ptr<const Copy> Get();

private:
    std::shared_ptr<const Copy> Pack();

    Transactor& m_Transactor;
    std::mutex m_Packing;
    std::atomic<std::shared_ptr<const Copy>> m_Copy;
};

}  // namespace BackendParts
