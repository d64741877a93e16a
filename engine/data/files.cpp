/*
 * Reads and writes files below one data folder, which SetFolder must name first: until then Locate
 * refuses every path. Locate also checks that a path stays inside and joins it to the folder.
 * Files::Write goes through NewFile, which fills a draft beside the target and renames it into
 * place, so that a kill leaves either the old file or the new one. Append writes in place and cuts
 * the file back when it fails. Failed writes are logged and give false.
 */
#include "engine/data/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/data/scope_guard.h"

namespace fs = std::filesystem;

namespace {
constexpr mode_t OnlyThePlayer = 0600;
constexpr std::string_view DraftEnding = ".draft";

PerRun<std::string> dataFolder, folderMark;
PerRun<bool> skipsWaitsForDisk;

bool WaitForDisk(int descriptor) { return *skipsWaitsForDisk || fsync(descriptor) == 0; }

// The default argument takes errno at the call, before the logging can change it. Gives false in
// any case, so that callers can return it directly.
bool Failed(std::string_view action, std::string_view path, std::error_code error = {errno, std::system_category()}) {
    Log::Warning("could not ", action, " ", path, ": ", error.message());
    return false;
}

// As Locate, but never the data folder itself.
std::optional<std::string> LocateInside(std::string_view path) {
    // "", "." and "./" name the data folder itself, which Delete would remove with all that is in
    // it; "./a" passes.
    if (path.find_first_not_of("./") != path.npos) return Files::Locate(path);
    Log::Warning("refused a file without a name");
    return {};
}

std::optional<std::string> LocateForWriting(std::string_view path) {
    const auto file = LocateInside(path);
    std::error_code error;  // the write that follows reports it
    if (file) fs::create_directories(fs::path(*file).parent_path(), error);
    return file;
}

// write may take only a part: of 10,000 bytes it may store 4,096, and the loop goes on with the
// other 5,904. An interrupted call is tried again.
bool WriteAll(int descriptor, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(descriptor, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) bytes.remove_prefix(written);
    }
    return true;
}

// A new name survives a power cut only once its folder is on the disk too.
void SyncFolderOf(const std::string& file) {
    const int folder = open(fs::path(file).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    WaitForDisk(folder);
    close(folder);
}
}  // namespace

void Files::SetFolder(std::string folder) { *dataFolder = std::move(folder); }
bool& Files::SkipsWaitsForDisk() { return *skipsWaitsForDisk; }

std::optional<std::string> Files::Locate(std::string_view path) {
    if (!LeavesItsFolder(path) && !dataFolder->empty()) return Join(*dataFolder, "/", path);
    Log::Warning("refused a path outside the data folder");
    return {};
}

// The added slashes make ".." count only as a whole part: ".." and "a/../b" are refused, "a..b" is
// not. A zero byte would end the path early in the system calls.
bool Files::LeavesItsFolder(std::string_view path) {
    return path.starts_with('/') || path.find('\0') != path.npos || Join("/", path, "/").find("/../") != std::string::npos;
}

const std::string& Files::FolderMark() {
    if (!folderMark->empty()) return *folderMark;
    struct statx folder {};  // a birth is steadier than a file system's numbers; one that doesn't know it leaves 0
    statx(AT_FDCWD, dataFolder->c_str(), 0, STATX_BTIME, &folder);
    *folderMark = Join(folder.stx_btime.tv_sec, ".", folder.stx_btime.tv_nsec);
    // A disk that is copied as a whole keeps it, and often the machine's id. The name is the owner's, not the one that a network
    // gives anew at each start.
    for (const char* file : {"/etc/machine-id", "/etc/hostname", "/sys/firmware/devicetree/base/serial-number"}) {
        std::string line;
        // A file that can't be read leaves the line empty, and the mark goes on without it.
        std::getline(std::ifstream(file), line);
        *folderMark += " " + line;
    }
    return *folderMark;
}

bool Files::Exists(std::string_view path) {
    const auto file = Locate(path);
    return file && access(file->c_str(), F_OK) == 0;
}

// Not the opposite of Exists: where access is denied, both give false, so that a file which merely
// can't be reached isn't taken for a missing one.
bool Files::IsSurelyMissing(std::string_view path) {
    const auto file = Locate(path);
    return !file || (access(file->c_str(), F_OK) != 0 && errno == ENOENT);
}

std::optional<std::string> Files::Read(std::string_view path) {
    const auto file = Locate(path);
    if (!file) return {};
    // O_NONBLOCK keeps the open from hanging on a named pipe that nobody writes to.
    const int descriptor = open(file->c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (descriptor < 0) {
        if (errno != ENOENT) Failed("read", path);
        return {};
    }
    const ScopeGuard closing([=] { close(descriptor); });
    std::string bytes;
    char piece[16384];
    while (const ssize_t count = read(descriptor, piece, sizeof piece)) {
        if (count > 0) bytes.append(piece, count);
        if (count < 0 && errno != EINTR) {
            Failed("read", path);
            return {};
        }
    }
    return bytes;
}

bool Files::Write(std::string_view path, std::string_view bytes) {
    NewFile file(path);
    return file.Write(bytes) && file.Finish();
}

bool Files::Append(std::string_view path, std::string_view bytes) {
    const auto file = LocateForWriting(path);
    if (!file) return false;
    const int descriptor = open(file->c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, OnlyThePlayer);
    if (descriptor < 0) return Failed("write", path);
    const ScopeGuard closing([=] { close(descriptor); });
    // The size to go back to: if 200 of 300 bytes reach a file of 500, it is cut from 700 to 500
    // again. This counts on nobody else appending meanwhile.
    const off_t sizeBefore = lseek(descriptor, 0, SEEK_END);
    if (WriteAll(descriptor, bytes)) return true;
    Failed("write", path);
    if (ftruncate(descriptor, sizeBefore) != 0) Failed("restore", path);
    return false;
}

bool Files::Move(std::string_view from, std::string_view to) {
    const auto source = LocateInside(from), target = LocateForWriting(to);
    if (!source || !target) return false;
    if (rename(source->c_str(), target->c_str()) != 0) return Failed("move", from);
    SyncFolderOf(*target);
    return true;
}

bool Files::Delete(std::string_view path) {
    const auto file = LocateInside(path);
    if (!file) return false;
    std::error_code error;
    // Takes a folder with all its contents, and a path that doesn't exist is no error.
    fs::remove_all(*file, error);
    return !error || Failed("delete", path, error);
}

std::vector<std::string> Files::List(std::string_view folder) {
    std::vector<std::string> names;
    const auto located = Locate(folder);
    if (!located) return names;
    std::error_code error, ignored;
    // A failed step ends the walk, and the names found so far are returned.
    for (fs::directory_iterator entry(*located, error); !error && entry != fs::directory_iterator(); entry.increment(error)) {
        std::string name = entry->path().filename();
        if (entry->is_regular_file(ignored) && !name.ends_with(DraftEnding)) names.push_back(std::move(name));
    }
    std::ranges::sort(names);
    return names;
}

NewFile::NewFile(std::string_view path) : m_Path(path) {
    const auto target = LocateForWriting(path);
    if (!target) return;
    m_Target = *target;
    m_Draft = Join(m_Target, DraftEnding);  // always the same name, so that kills don't heap them up
    // A draft left by a kill would make the open with O_EXCL fail.
    unlink(m_Draft.c_str());
    m_Descriptor = open(m_Draft.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, OnlyThePlayer);
    Check(m_Descriptor >= 0);
}

NewFile::~NewFile() { Drop(); }

bool NewFile::Write(std::string_view bytes) { return m_Descriptor >= 0 && Check(WriteAll(m_Descriptor, bytes)); }
bool NewFile::Seek(int64_t offset) { return m_Descriptor >= 0 && Check(lseek(m_Descriptor, offset, SEEK_SET) >= 0); }

bool NewFile::Finish() {
    // The bytes must be on the disk before the rename, or a power cut could leave the new name on
    // an incomplete file. When either step fails, the target stays as it was and Check drops the
    // draft.
    if (m_Descriptor < 0 || !Check(WaitForDisk(m_Descriptor) && rename(m_Draft.c_str(), m_Target.c_str()) == 0)) return false;
    // The -1 tells the destructor's Drop that there is nothing left to close or unlink.
    close(std::exchange(m_Descriptor, -1));
    SyncFolderOf(m_Target);
    return true;
}

// Logs before Drop, whose close and unlink could overwrite errno. After a failure the descriptor
// is negative, so later calls of Write, Seek and Finish give false.
bool NewFile::Check(bool succeeded) {
    if (succeeded) return true;
    Failed("write", m_Path);
    Drop();
    return false;
}

void NewFile::Drop() {
    if (m_Descriptor < 0) return;
    close(std::exchange(m_Descriptor, -1));
    unlink(m_Draft.c_str());
}
