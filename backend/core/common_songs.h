#pragma once

#include <atomic>

#include "backend/core/packed_text.h"
#include "backend/core/transactor.h"

namespace BackendParts {

// What a reader gets beside the common part, or in its place.
struct PersonalSongs {
    std::map<std::string, Value> songs;          // its own, and those it likes beyond the common part
    std::map<std::string, Values::Object> ends;  // of the songs that it likes: their last fields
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
        bool Has(std::string_view song) const;
        PackedText With(const PersonalSongs& personal) const;  // one JSON object

    private:
        friend class CommonSongs;
        struct Song {
            std::string key, author, likes;
        };
        struct Mark {  // in the packed bytes, and in the text before it
            size_t bytes = 0, size = 0;
            uint32_t checksum = 0;
        };

        void Add(Song song, const PackedText& text);
        PackedText::Piece Between(size_t first, size_t last) const;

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
