#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The player's own files, by a path below the data folder like "recordings/song.wav". A path that would leave the folder
// is refused. Missing folders are made. Every failure is logged, and leaves what was there.
namespace Files {
void SetFolder(std::string folder);
bool& SkipsWaitsForDisk();                                 // for tests, whose folder need not outlive a power cut
std::optional<std::string> Locate(std::string_view path);  // on the disk, whether it exists or not; "" is the folder

bool LeavesItsFolder(std::string_view path);

// Tells the folder from its copies, here or on another machine, and outlasts a restart. It names the machine: only for hashes.
const std::string& FolderMark();

bool Exists(std::string_view path);
bool IsSurelyMissing(std::string_view path);             // false also where the system can't tell
std::optional<std::string> Read(std::string_view path);  // a missing file gives none without a log line
// On the disk when it returns. A kill or a power cut at any moment leaves the old or the new bytes.
bool Write(std::string_view path, std::string_view bytes);
bool Append(std::string_view path, std::string_view bytes);
bool Move(std::string_view from, std::string_view to);  // replaces what is there
bool Delete(std::string_view path);                     // a file, or a folder with all in it; true when it is gone

std::vector<std::string> List(std::string_view folder);  // the names of the files directly in it, sorted
}  // namespace Files

// A file that is written piece by piece, like a recording. It takes the place of an older one only when it is finished;
// dropped before that, it leaves nothing. One thread at a time may use it.
class NewFile {
public:
    explicit NewFile(std::string_view path);
    NewFile(const NewFile&) = delete;
    ~NewFile();

    // After one failure all answer false.
    bool Write(std::string_view bytes);
    bool Seek(int64_t offset);  // from the beginning
    [[nodiscard]] bool Finish();

private:
    bool Check(bool succeeded);
    void Drop();

    std::string m_Path, m_Target, m_Draft;
    int m_Descriptor = -1;
};
