/*
 * Compresses texts into pieces that can be joined by mere concatenation. Each piece is raw deflate
 * data that ends on a byte boundary, refers to nothing before it and doesn't close the stream.
 * Unpacked therefore runs one inflate stream through all pieces, and AsGzip puts a header before
 * them and an end behind them without compressing again. The size and checksum kept with each
 * piece let the gzip trailer be computed without the texts.
 */
#include "backend/core/packed_text.h"

#include <zlib.h>

#include <algorithm>
#include <bit>
#include <new>

namespace {
// zlib refuses a raw stream with a window of 8, so 9 is the least. Minus 7, the windows 9 to 15
// give memory levels 2 to 8, within zlib's range of 1 to 9.
constexpr int SmallestWindow = 9, LargestWindow = 15, FromWindowToMemory = 7;  // as powers of 2
// The lengths are given because both texts contain zero bytes, at which a view made from the bare
// literal would end.
constexpr std::string_view GzipStart("\x1f\x8b\x08\0\0\0\0\0\0\xff", 10), LastBlock("\x03\0", 2);

const Bytef* Bytes(std::string_view text) { return reinterpret_cast<const Bytef*>(text.data()); }

std::string Deflated(std::string_view text) {
    z_stream stream{};
    // A short text needs little memory. A window below 0 means: without a header, which the whole text gets.
    const int window = std::clamp(static_cast<int>(std::bit_width(text.size())), SmallestWindow, LargestWindow);
    // 100 bytes have a bit width of 7, raised to window 9 with memory level 2; 5,000 bytes get 13
    // and 6; 40,000 bytes would need 16 and get 15 and 8.
    if (deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, -window, window - FromWindowToMemory, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw std::bad_alloc();
    }
    constexpr size_t RoomForTheFlush = 16;
    // deflateBound reckons with a stream that is finished, while a flush adds an empty block of
    // its own. With room for both, one call of deflate can take the whole text.
    std::string packed(deflateBound(&stream, text.size()) + RoomForTheFlush, '\0');
    stream.next_in = const_cast<Bytef*>(Bytes(text));
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    // A full flush fills up the last byte and forgets the window, so the next piece may be any
    // other. Z_FINISH would mark the end of the stream, and inflate would stop after the first
    // piece.
    deflate(&stream, Z_FULL_FLUSH);
    packed.resize(stream.total_out);
    packed.shrink_to_fit();
    deflateEnd(&stream);
    return packed;
}

std::string LittleEndian(uint32_t number) {
    std::string bytes;
    // Lowest byte first, as the gzip trailer wants it: 0x01020304 becomes 04 03 02 01.
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
    return bytes;
}
}  // namespace

void PackedText::Add(std::string_view text) {
    AddPlain(Deflated(text));
    // AddPlain has just appended the piece with size and checksum 0. Both are of the plain text,
    // not of the deflated bytes.
    m_Pieces.back().size = text.size();
    m_Pieces.back().checksum = static_cast<uint32_t>(crc32_z(0, Bytes(text), text.size()));
}

void PackedText::Add(Piece piece) { m_Pieces.push_back(std::move(piece)); }

void PackedText::AddPlain(std::string bytes) {
    // The view points into the string that the shared pointer holds. That string stays where it is
    // when pieces are copied or the vector grows, even if it is short enough to keep its
    // characters inside itself.
    const auto owner = std::make_shared<const std::string>(std::move(bytes));
    m_Pieces.push_back({.owner = owner, .bytes = *owner});
}

size_t PackedText::Size() const {
    size_t size = 0;
    for (const Piece& piece : m_Pieces) size += piece.size;
    return size;
}

std::string PackedText::Unpacked() const {
    std::string text(Size(), '\0');
    z_stream stream{};
    // The largest window can read pieces that were packed with any smaller one. Negative again,
    // since the pieces have no header; for the same reason the result of AsGzip can't be unpacked
    // here.
    if (inflateInit2(&stream, -LargestWindow) != Z_OK) throw std::bad_alloc();
    stream.next_out = reinterpret_cast<Bytef*>(text.data());
    stream.avail_out = static_cast<uInt>(text.size());
    for (const Piece& piece : m_Pieces) {
        stream.next_in = const_cast<Bytef*>(Bytes(piece.bytes));
        stream.avail_in = static_cast<uInt>(piece.bytes.size());
        inflate(&stream, Z_SYNC_FLUSH);
    }
    inflateEnd(&stream);
    return text;
}

PackedText PackedText::AsGzip() const {
    PackedText file;
    file.AddPlain(std::string(GzipStart));
    uint32_t checksum = 0;
    for (const Piece& piece : m_Pieces) {
        // Starts from 0, the CRC-32 of an empty text, and takes the pieces in order, as the result
        // depends on it.
        checksum = JoinedChecksum(checksum, piece.checksum, piece.size);
        // Copies the view and a share in the owner, not the bytes.
        file.Add(piece);
    }
    // The trailer holds the checksum, then the unpacked size modulo 2^32, which is what the cast
    // leaves.
    file.AddPlain(std::string(LastBlock) + LittleEndian(checksum) + LittleEndian(static_cast<uint32_t>(Size())));
    return file;
}

uint32_t PackedText::JoinedChecksum(uint32_t first, uint32_t second, size_t secondSize) {
    return static_cast<uint32_t>(crc32_combine(first, second, static_cast<z_off_t>(secondSize)));
}
