/*
 * Fills the track records while the parser walks through the text, with nothing but the bracket
 * depth, the last key and two pointers as state. The first list of tracks sets m_ListDepth; an
 * object directly in it opens a record at m_Track, and a list of notes inside that sets m_Notes.
 * Values then go through TakeNumber, which picks their target by depth, and Close undoes these
 * settings as the brackets close.
 */
#include "game/music/song/tracks_reader.h"

#include <boost/json/basic_parser_impl.hpp>

#include "engine/data/numbers.h"

namespace {

constexpr int NoNumber = -1;
constexpr size_t MostTracks = 100;  // no song has that many, and three letters of a text would make one more

// NaN fails the comparison too and gives -1; a cast of such values would be undefined. Fractions
// are cut off, so 2.9 becomes 2.
int ToWhole(double number) { return std::abs(number) <= std::numeric_limits<int>::max() ? static_cast<int>(number) : NoNumber; }

// The parser calls the members in small letters as it goes through the text.
class TracksHandler {
public:
    using Error = boost::json::error_code;
    using Text = boost::json::string_view;
    static constexpr size_t max_object_size = SIZE_MAX, max_array_size = SIZE_MAX;
    static constexpr size_t max_key_size = SIZE_MAX, max_string_size = SIZE_MAX;

    std::optional<std::vector<SequencerTrackData>> tracks;

    bool on_array_begin(Error&) {
        // Accepts a list that is the whole text, or one under "array" in the outermost object.
        // Once tracks exists, later lists can't replace it.
        const bool isTrackList = !tracks && (m_Depth == 0 || (m_Depth == 1 && m_Key == "array"));
        // Runs before the depth changes, so that a list nested among notes still takes its one
        // place there, as -1.
        TakeNumber(NoNumber, false);
        if (isTrackList) {
            tracks.emplace();
            m_ListDepth = m_Depth + 1;
        } else if (IsAtField()) {
            m_Notes = NoteList();
        }
        ++m_Depth;
        return true;
    }
    bool on_object_begin(Error& error) {
        TakeNumber(NoNumber, false);
        if (m_Depth++ != m_ListDepth) return true;
        // The entry past the limit stops the parser with an error: the first 100 tracks are kept,
        // but isWhole becomes false.
        if (tracks->size() == MostTracks) {
            error = boost::json::error::array_too_large;
            return false;
        }
        // The pointer into the vector holds while the record is open, since the next one is added
        // only after this object has closed.
        m_Track = &tracks->emplace_back();
        return true;
    }
    bool on_array_end(size_t, Error&) { return Close(); }
    bool on_object_end(size_t, Error&) { return Close(); }

    bool on_key_part(Text part, size_t, Error&) { return Collect(part); }
    bool on_string_part(Text part, size_t, Error&) { return Collect(part); }
    bool on_key(Text end, size_t, Error&) {
        m_Key = Whole(end);
        return true;
    }
    bool on_string(Text end, size_t, Error&) {
        const std::string text = Whole(end);
        if (IsAtField() && m_Key == "instrumentName") m_Track->instrumentName = text;
        // A number in quotes counts like a plain one. Other text is -1 in a list of notes, but
        // leaves trackNumber and trackVolume as they were.
        const auto number = Numbers::ParseDouble(text);
        return TakeNumber(number.value_or(NoNumber), number.has_value());
    }

    bool on_int64(int64_t number, Text, Error&) { return TakeNumber(static_cast<double>(number)); }
    bool on_uint64(uint64_t number, Text, Error&) { return TakeNumber(static_cast<double>(number)); }
    bool on_double(double number, Text, Error&) { return TakeNumber(number); }
    bool on_bool(bool, Error&) { return TakeNumber(NoNumber, false); }
    bool on_null(Error&) { return TakeNumber(NoNumber, false); }

    bool on_document_begin(Error&) { return true; }
    bool on_document_end(Error&) { return true; }
    bool on_number_part(Text, Error&) { return true; }
    bool on_comment_part(Text, Error&) { return true; }
    bool on_comment(Text, Error&) { return true; }

private:
    // Low enough that neither it nor the sums with 1 and 2 ever equal a real depth, which is never
    // below 0.
    static constexpr int Nowhere = -9;

    bool IsAtField() const { return m_Track && m_Depth == m_ListDepth + 1; }

    std::vector<int>* NoteList() const {
        if (m_Key == "noteGridX") return &m_Track->noteGridX;
        if (m_Key == "noteGridY") return &m_Track->noteGridY;
        return m_Key == "noteLengthSteps" ? &m_Track->noteLengthSteps : nullptr;
    }

    // In a list of notes every value takes a place, or the three lists would run apart.
    bool TakeNumber(double number, bool isNumber = true) {
        if (m_Notes && m_Depth == m_ListDepth + 2) {
            m_Notes->push_back(ToWhole(number));
        } else if (isNumber && IsAtField()) {
            if (m_Key == "trackNumber") m_Track->trackNumber = ToWhole(number);
            if (m_Key == "trackVolume") m_Track->trackVolume = static_cast<float>(number);
        }
        return true;
    }

    bool Close() {
        --m_Depth;
        // With the list of tracks at depth 1, a record's fields are at 2 and its notes at 3.
        // Closing something nested among the notes comes back to 3, so m_Notes stays set.
        if (m_Depth == m_ListDepth + 1) m_Notes = nullptr;
        if (m_Depth == m_ListDepth) m_Track = nullptr;
        if (m_Depth < m_ListDepth) m_ListDepth = Nowhere;
        return true;
    }

    bool Collect(Text part) {
        m_Parts.append(part.data(), part.size());
        return true;
    }
    std::string Whole(Text end) { return std::exchange(m_Parts, {}).append(end.data(), end.size()); }

    int m_Depth = 0, m_ListDepth = Nowhere;  // open brackets: here, and inside the list of tracks
    SequencerTrackData* m_Track = nullptr;
    std::vector<int>* m_Notes = nullptr;
    std::string m_Key, m_Parts;
};

}  // namespace

ReadTracks ReadTracksText(std::string_view text) {
    boost::json::basic_parser<TracksHandler> parser{boost::json::parse_options()};
    boost::json::error_code error;
    // As if more were to come, so that the 1 of a 12 that is cut in two doesn't count.
    parser.write_some(true, text.data(), text.size(), error);
    // Text that merely ends too early raises no error here, so done() has to be asked as well.
    return {std::move(parser.handler().tracks), !error && parser.done()};
}
