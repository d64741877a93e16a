#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A text that is compressed piece by piece. No piece refers to another, so a long one may stand in many texts at once.
class PackedText {
public:
    struct Piece {
        std::shared_ptr<const std::string> owner;  // of the bytes
        std::string_view bytes;                    // deflated
        size_t size = 0;                           // unpacked
        uint32_t checksum = 0;                     // CRC-32 of the unpacked text
    };

    PackedText() = default;
    explicit PackedText(std::string_view text) { Add(text); }

    void Add(std::string_view text);  // not empty
    void Add(Piece piece);
    void AddPlain(std::string bytes);  // as they are, for whoever reads the pieces

    bool IsEmpty() const { return m_Pieces.empty(); }
    const std::vector<Piece>& Pieces() const { return m_Pieces; }
    size_t Size() const;  // unpacked
    std::string Unpacked() const;
    PackedText AsGzip() const;  // the pieces are then those of a file

    static uint32_t JoinedChecksum(uint32_t first, uint32_t second, size_t secondSize);

private:
    std::vector<Piece> m_Pieces;
};
