/*
 * Keeps a table of keys and values in memory and in one sealed file. The first access reads and
 * checks the file; changes are made in memory and only marked, until a flush encodes the whole
 * table and replaces the file, on this thread or from a copy on another. A flush and a full wipe
 * first wait for such a thread, because writing uses the same file and flags. A file that fails
 * its check is moved aside and the spare read instead, while one that can't be read at all blocks
 * every write.
 */
#include "engine/data/stored_table.h"

#include <unistd.h>

#include "engine/data/crypto.h"
#include "engine/data/files.h"
#include "engine/data/numbers.h"

// The file is one line for each entry, "key<tab>s<text>" or "key<tab>i<number>", and a last one with the SHA-256 of those.
// It is no JSON, so that any bytes come back as they were set: one text that is no UTF-8 must not cost the whole save.
namespace {
// Paired by position: the newline at index 1 is written as a backslash and the n at index 1 of
// Escapes. Change both together.
constexpr std::string_view Specials = "\\\n\t", Escapes = "\\nt", SealMark = "sha256 ";
// 7 bytes of mark, 64 hex digits and a newline make 72, the fixed length by which Decode cuts the
// seal off.
constexpr size_t SealLength = SealMark.size() + 64 + 1;

std::string Seal(std::string_view lines) { return Join(SealMark, Crypto::Sha256(lines), "\n"); }

// Afterwards the text holds no bare tab or newline, so TakeUntil can take the first one it meets
// for the end of the field.
void AppendEscaped(std::string& file, std::string_view text) {
    for (const char byte : text) {
        if (byte != '\\' && byte != '\n' && byte != '\t') {
            file += byte;
        } else {
            file += {'\\', Escapes[Specials.find(byte)]};
        }
    }
}

// Gives the unescaped text before the first bare end and moves rest past it. Without an end, or
// with an escape that AppendEscaped doesn't write, it gives nothing and leaves rest as it was.
std::optional<std::string> TakeUntil(char end, std::string_view& rest) {
    std::string text;
    for (size_t at = 0; at < rest.size(); ++at) {
        if (rest[at] == end) {
            rest.remove_prefix(at + 1);
            return text;
        }
        if (rest[at] != '\\') {
            text += rest[at];
            continue;
        }
        const size_t escape = ++at < rest.size() ? Escapes.find(rest[at]) : Escapes.npos;
        if (escape == Escapes.npos) break;
        text += Specials[escape];
    }
    return {};
}

// The number 7 under "volume" becomes "volume<tab>i7". An empty table is the seal alone, which
// Decode reads as an empty table and not as damage.
std::string Encode(const Preferences::Table& entries) {
    std::string file;
    size_t length = 0;
    for (const auto& [key, value] : entries) {
        if (const auto* text = std::get_if<std::string>(&value)) length += text->size();
    }
    file.reserve(length + length / 4);  // or megabytes of songs are moved again and again while it grows
    for (const auto& [key, value] : entries) {
        AppendEscaped(file, key);
        if (const auto* text = std::get_if<std::string>(&value)) {
            AppendEscaped(file += "\ts", *text);
        } else {
            file += Join("\ti", std::get<int>(value));
        }
        file += '\n';
    }
    return file += Seal(file);
}

std::optional<Preferences::Table> Decode(std::string_view file) {
    if (file.size() < SealLength) return {};
    std::string_view lines = file.substr(0, file.size() - SealLength);
    if (!file.ends_with(Seal(lines))) return {};
    Preferences::Table entries;
    while (!lines.empty()) {
        // The order counts: taking the key moves lines on to where the value begins.
        const auto key = TakeUntil('\t', lines), value = TakeUntil('\n', lines);
        if (!key || !value) return {};
        if (value->starts_with('s')) {
            entries.emplace_hint(entries.end(), *key, value->substr(1));
            continue;
        }
        // One bad entry discards the whole file, so that Load turns to the spare instead of going
        // on with half a table.
        const auto number = value->starts_with('i') ? Numbers::ParseInt(value->substr(1)) : std::nullopt;
        if (!number) return {};
        entries.emplace_hint(entries.end(), *key, *number);
    }
    return entries;
}
}  // namespace

const Preferences::Table& StoredTable::Entries() {
    if (!std::exchange(m_IsLoaded, true)) Load();
    return m_Entries;
}

// An equal value leaves the table unmarked and spares a write. The text "7" and the number 7 are
// not equal.
void StoredTable::Set(std::string_view key, Preferences::Value value) {
    const auto found = Entries().find(key);
    if (found != m_Entries.end() && found->second == value) return;
    m_Entries.insert_or_assign(std::string(key), std::move(value));
    m_IsChanged = true;
}

void StoredTable::Delete(std::string_view key) {
    const auto found = Entries().find(key);
    if (found == m_Entries.end()) return;
    m_Entries.erase(found);
    m_IsChanged = true;
}

void StoredTable::DeleteAll() {
    AwaitThread();  // or it would take the wiping for written
    // Loads first, or a later first access would bring the old entries back from the file.
    Entries();
    m_Entries.clear();
    m_IsChanged = m_IsWiped = true;
}

bool StoredTable::Flush() {
    AwaitThread();
    // A failed write keeps the mark, so the next flush tries again.
    if (m_IsChanged) m_IsChanged = !Write(m_Entries);
    return !m_IsChanged;
}

// The mark is lowered before the outcome is known; AwaitThread raises it again if the write
// failed. Where waits for the disk are skipped, no thread starts and the change stays marked.
std::shared_future<bool> StoredTable::FlushAside() {
    AwaitThread();
    if (m_IsChanged && !Files::SkipsWaitsForDisk()) {
        m_Writing =
            std::async(std::launch::async, [this, entries = m_Entries]() mutable { return Write(std::exchange(entries, {})); });
        m_IsChanged = false;
    }
    return m_Writing;
}

bool StoredTable::Write(const Preferences::Table& entries) {
    if (m_IsUnreadable) return false;
    if (m_IsFileDamaged && !SetDamagedFileAside()) return false;
    NewFile file(m_Path);
    if (!file.Write(Encode(entries))) return false;
    // Between writing and Finish, while m_Path still names the previous save.
    KeepSpare();
    if (!file.Finish()) return false;
    // Only now, so that a wipe whose write failed still removes the spare at the next try.
    m_IsWiped = false;
    return true;
}

void StoredTable::AwaitThread() {
    if (m_Writing.valid() && !std::exchange(m_Writing, {}).get()) m_IsChanged = true;
}

void StoredTable::Load() {
    auto entries = Read(m_Path);
    if (!entries && !m_IsUnreadable) {
        m_IsFileDamaged = Files::Exists(m_Path);
        entries = Read(SparePath());
        // Marks what came from the spare as changed, so the next flush writes it to the main file.
        m_IsChanged = entries.has_value();
    }
    if (m_IsUnreadable) return;
    if (m_IsFileDamaged) {
        Log::Warning(m_Path, " is damaged and kept aside: going on with ", entries ? "the save before it" : "the defaults");
        SetDamagedFileAside();
    }
    if (entries) m_Entries = std::move(*entries);
}

std::optional<Preferences::Table> StoredTable::Read(std::string_view path) {
    const auto file = Files::Read(path);
    if (!file && !Files::IsSurelyMissing(path)) m_IsUnreadable = true;
    return file ? Decode(*file) : std::nullopt;
}

// Takes the first free number: with ".damaged1" there, the file becomes ".damaged2". Write tries
// again if the move failed in Load.
bool StoredTable::SetDamagedFileAside() {
    int number = 1;
    while (Files::Exists(Join(m_Path, ".damaged", number))) ++number;
    m_IsFileDamaged = Files::Exists(m_Path) && !Files::Move(m_Path, Join(m_Path, ".damaged", number));
    return !m_IsFileDamaged;
}

// A second name for the present file, which outlives its replacement. What a player has wiped must not live on there.
void StoredTable::KeepSpare() const {
    const auto file = Files::Locate(m_Path), spare = Files::Locate(SparePath());
    if (m_Spare == ESpare::None || !file || !spare) return;
    // link doesn't replace an existing name, so the old spare goes first. Without a present file
    // it stays, as it may be the only good save.
    if (m_IsWiped || Files::Exists(m_Path)) unlink(spare->c_str());
    if (!m_IsWiped) std::ignore = link(file->c_str(), spare->c_str());  // a disk without links does without a spare
}
