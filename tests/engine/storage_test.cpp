/*
 * Tests that saved data survives restarts, damage, full disks and kills. Preferences hold changes
 * in memory until a flush writes them, and StartEngine stands for a restart that reads the files
 * again. The tests break things between those two steps, by altering files, taking away file
 * descriptors, filling the disk or killing a child process, and then compare what comes back.
 * Secrets and plain files are checked for where they lie and which paths they accept.
 */
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/data/crypto.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/device/secrets.h"
#include "tests/driver/engine_test.h"

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {
class StorageTest : public EngineTest {
protected:
    void SaveCoins(int coins) {
        Preferences::SetInt("Coins", coins);
        // The assertion leaves just this helper when it fails; the test that called it goes on.
        ASSERT_TRUE(Preferences::Flush());
    }
    // All files in one string, backups included, to look for traces of a text or to see that
    // nothing changed.
    std::string AllFiles() {
        std::string bytes;
        for (const std::string& name : Files::List("")) bytes += *Files::Read(name);
        return bytes;
    }
};

// All entries of a save carry the same number, so a mixture of two saves shows as a count below
// this.
constexpr int EntriesOfASave = 300;

// Tells each finished save through the pipe.
[[noreturn]] void SaveUntilKilled(int pipe) {
    // Goes on from the number on disk, so the numbers keep rising from one round to the next.
    for (int save = Preferences::GetInt("Level.0") + 1;; ++save) {
        for (int level = 0; level < EntriesOfASave; ++level) Preferences::SetInt(Join("Level.", level), save);
        // Reports after the flush, so a number in the pipe is surely on disk. _exit keeps the
        // forked child from running the test program's own exit handlers.
        if (!Preferences::Flush() || write(pipe, &save, sizeof save) < 0) _exit(1);
    }
}
}  // namespace

TEST_F(StorageTest, OnlyWhatWasFlushedComesBackAndItComesBackByteForByte) {
    // 2 and "2" differ in type alone. Tabs, newlines and backslashes have meaning in the file and
    // must be escaped, and the s suffix keeps the text from ending at its zero byte.
    const Preferences::Table saved{{"Mode", 2}, {"Text", "2"}, {"", ""}, {"a\tb\\n\n", "{\"x\":\"\\n\"}\r\n\t\xff\0é\\"s}};
    for (const auto& [key, value] : saved) {
        value.index() == 0 ? Preferences::SetString(key, std::get<0>(value)) : Preferences::SetInt(key, std::get<1>(value));
    }
    SaveCoins(1);
    Preferences::Delete("Coins");
    ASSERT_TRUE(Preferences::Flush());
    Preferences::SetString("Text", "never flushed");
    player.StartEngine();

    EXPECT_EQ(Preferences::All(), saved);
    // A value of the other type counts as missing, so the given default comes back.
    EXPECT_EQ(Preferences::GetInt("Text", -1), -1);
    EXPECT_EQ(Preferences::GetString("Mode", "other"), "other");
}

TEST_F(StorageTest, APrefixFindsItsKeysAlone) {
    // "Stars/" comes straight after the prefix in byte order and must stay out, while \xff, the
    // highest byte, must still be in.
    for (const char* key : {"Star", "Stars.1", "Stars.\xff", "Stars/", "AStars.2", "Stars."}) Preferences::SetString(key, "");
    std::vector<std::string> keys;
    for (const auto& [key, value] : Preferences::WithPrefix("Stars.")) keys.push_back(key);
    EXPECT_THAT(keys, ElementsAre("Stars.", "Stars.1", "Stars.\xff"));
    EXPECT_TRUE(Preferences::WithPrefix("Z").empty());
}

TEST_F(StorageTest, ADamagedFileIsKeptAsideAndGivesTheDefaults) {
    SaveCoins(70);
    const std::string good = *Files::Read("preferences");
    // Gives broken lines a checksum that fits, so that reading the lines has to find the fault: a
    // missing type, a number too big for an int, an escape cut short.
    const auto sealed = [](const std::string& lines) { return Join(lines, "sha256 ", Crypto::Sha256(lines), "\n"); };
    std::vector<std::string> damaged{std::string(5000, '['),          good + "x",
                                     "Coins\ti90" + good.substr(9),   sealed("Coins\t\n"),
                                     sealed("Coins\ti99999999999\n"), sealed("Coins\ts\\")};
    // Starts at length 0, so an empty file counts as damaged too.
    for (size_t length = 0; length < good.size(); length += 9) damaged.push_back(good.substr(0, length));

    int number = 0;
    for (const std::string& bytes : damaged) {
        ASSERT_TRUE(Files::Write("preferences", bytes));
        player.StartEngine();
        EXPECT_TRUE(Preferences::All().empty()) << bytes;
        SaveCoins(1);
        // The numbers go on rising, so an earlier damaged file isn't overwritten by a later one.
        EXPECT_EQ(Files::Read(Join("preferences.damaged", ++number)), bytes);
    }
    EXPECT_TRUE(player.HasLogged("preferences is damaged"));
}

TEST_F(StorageTest, ASaveThatCantBeReadForAMomentIsLeftAlone) {
    for (const int coins : {1, 2}) SaveCoins(coins);
    const std::string before = AllFiles();
    player.StartEngine();
    rlimit descriptors{};
    getrlimit(RLIMIT_NOFILE, &descriptors);
    // With no descriptors allowed, files can't be opened though they are intact. The hard limit
    // stays, as without it the old value couldn't be set again.
    const rlimit none{0, descriptors.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    const bool isReadable = Preferences::IsReadable();
    setrlimit(RLIMIT_NOFILE, &descriptors);

    EXPECT_FALSE(isReadable);
    Preferences::SetInt("Coins", 0);
    // The disk works again by now, but a save that wasn't read must not be replaced by one that
    // knows nothing of it.
    EXPECT_FALSE(Preferences::Flush());
    EXPECT_EQ(AllFiles(), before);
    player.StartEngine();
    EXPECT_EQ(Preferences::GetInt("Coins"), 2);
}

TEST_F(StorageTest, TheSaveBeforeTakesThePlaceOfADamagedOne) {
    for (const int coins : {1, 2, 3}) SaveCoins(coins);
    // Cuts the newest save, with 3, so the one before it, with 2, has to come back.
    Files::Write("preferences", "Coins\ti");
    for (int start = 0; start < 2; ++start) {  // the first run is killed before it has saved
        player.StartEngine();
        EXPECT_EQ(Preferences::GetInt("Coins"), 2);
    }
}

TEST_F(StorageTest, WhatThePlayerWipedIsInNoFile) {
    Preferences::SetString("Name", "Aino");
    // Two saves, so that the name is in the newest file and in the one kept from before.
    for (const int coins : {1, 2}) SaveCoins(coins);
    Files::SkipsWaitsForDisk() = false;
    Preferences::SetInt("Coins", 3), Preferences::FlushAside();  // a thread may be at work
    Preferences::DeleteAll();
    // One save after the wipe has to be enough for both, and the thread's earlier write must not
    // come after it.
    SaveCoins(0);
    EXPECT_THAT(AllFiles(), Not(HasSubstr("Aino")));
}

TEST_F(StorageTest, AFullDiskLeavesTheOldFilesAndTheNextFlushMakesUpForIt) {
    SaveCoins(5);
    Files::Write("song", "old");
    const std::string before = *Files::Read("preferences");
    Preferences::SetInt("Coins", 6);
    {
        const FullDisk disk(8);
        EXPECT_FALSE(Preferences::Flush());
        EXPECT_FALSE(Files::Write("song", "a longer new one"));
        // A failed append must not leave part of its text behind either.
        EXPECT_FALSE(Files::Append("song", " and its second verse"));
    }
    EXPECT_TRUE(player.HasLogged("could not write preferences"));
    EXPECT_EQ(Files::Read("preferences"), before);
    EXPECT_EQ(Files::Read("song"), "old");

    // Nothing has been set since the failure, so the change must still have been waiting to be
    // written.
    EXPECT_TRUE(Preferences::Flush());
    player.StartEngine();
    EXPECT_EQ(Preferences::GetInt("Coins"), 6);
}

TEST_F(StorageTest, AThreadWritesWhatWasSetWhenItWasAskedAndAFlushComesAfterIt) {
    Preferences::SetString("A song", std::string(200'000, 's'));  // which it writes while the next change comes
    for (int save = 1; save <= 20; ++save) {
        Files::SkipsWaitsForDisk() = false;
        Preferences::SetInt("Coins", save);
        EXPECT_TRUE(Preferences::FlushAside().valid());
        // Comes after the thread was asked, so the thread must still write the positive number.
        Preferences::SetInt("Coins", -save);
        const bool isFlushed = save % 2 == 0;
        if (isFlushed) EXPECT_TRUE(Preferences::Flush());
        player.StartEngine();
        // In odd rounds the restart finds what the thread wrote. In even ones the flush has to
        // come last; if the thread wrote after it, the positive number would be back.
        ASSERT_EQ(Preferences::GetInt("Coins"), isFlushed ? -save : save);
    }
    EXPECT_FALSE(player.HasLogged("damaged"));
}

TEST_F(StorageTest, AKillAtAnyMomentOfASaveLeavesTheOldOrTheNewState) {
    for (int round = 0; round < 60; ++round) {
        int pipeEnds[2], lastFinished = 0;
        ASSERT_EQ(pipe(pipeEnds), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) SaveUntilKilled(pipeEnds[1]);
        // The child must hold the last writing end, or the reading loop below would never see the
        // end of the pipe.
        close(pipeEnds[1]);
        const auto readOne = [&] { return read(pipeEnds[0], &lastFinished, sizeof lastFinished) > 0; };
        // Waits for a first finished save, so the kill doesn't hit a child that is still starting.
        EXPECT_TRUE(readOne());
        // Moves the kill on by 0.17 milliseconds a round, up to about 10, to meet different steps
        // of a save.
        usleep(round * 170);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (readOne()) continue;
        close(pipeEnds[0]);

        player.StartEngine();
        const int save = Preferences::GetInt("Level.0");
        // One more than reported is right as well: the kill can fall between the end of the flush
        // and the report.
        ASSERT_THAT(save - lastFinished, testing::AnyOf(0, 1));
        ASSERT_EQ(std::ranges::count(Preferences::All() | std::views::values, Preferences::Value(save)), EntriesOfASave);
    }
    EXPECT_FALSE(player.HasLogged("damaged"));
}

TEST_F(StorageTest, SecretsLieApartInAFileOfTheirOwnerAlone) {
    EXPECT_TRUE(Secrets::Set("Password", "tra-la-la"));
    EXPECT_TRUE(Secrets::Set("Token", "do-re-mi"));
    EXPECT_TRUE(Secrets::Delete("Token"));
    player.StartEngine();
    EXPECT_EQ(Secrets::Get("Password"), "tra-la-la");
    EXPECT_TRUE(Preferences::All().empty());
    // A deleted secret must be gone from the files, not just from the answers.
    EXPECT_THAT(AllFiles(), Not(HasSubstr("do-re-mi")));
    struct stat facts {};
    stat(Files::Locate("secrets")->c_str(), &facts);
    // Reading and writing for the owner, nothing for others; the mask takes off the bits for the
    // kind of file.
    EXPECT_EQ(facts.st_mode & 0777, 0600);
}

TEST_F(StorageTest, NoPathLeavesTheDataFolderOrRemovesIt) {
    Files::Write("songs/a", "kept");
    // In the one with a zero byte, a C function would see just "..". The s suffix keeps the rest,
    // so the whole path is what gets checked.
    for (const std::string& path : {"../x"s, "songs/../../x"s, ".."s, "/tmp/x"s, "..\0/x"s, ""s, "."s, "./"s}) {
        EXPECT_FALSE(Files::Write(path, "x") || Files::Append(path, "x") || Files::Read(path)) << path;
        EXPECT_FALSE(Files::Move("songs/a", path) || Files::Delete(path)) << path;
    }
    EXPECT_TRUE(Files::List("..").empty());
    EXPECT_EQ(Files::Read("songs/a"), "kept");
}

TEST_F(StorageTest, ARecordingReplacesTheOldOneOnlyWhenItIsFinished) {
    Files::Append("takes/b.wav", "old");
    // Dropped without Finish, so it leaves the old recording as it was.
    NewFile("takes/b.wav").Write("dropped");
    NewFile take("takes/b.wav");
    // Four bytes are held free at the front and filled in last, as for a header that can't be
    // known before the end.
    EXPECT_TRUE(take.Write("....sound") && take.Seek(0) && take.Write("RIFF"));
    EXPECT_EQ(Files::Read("takes/b.wav"), "old");
    // The unfinished recording doesn't appear in the list.
    EXPECT_THAT(Files::List("takes"), ElementsAre("b.wav"));
    EXPECT_TRUE(take.Finish());

    // The move makes the folders it needs, and Delete also takes a folder.
    EXPECT_TRUE(Files::Move("takes/b.wav", "songs/1/b.wav") && Files::Delete("takes"));
    EXPECT_EQ(Files::Read("songs/1/b.wav"), "RIFFsound");
    EXPECT_FALSE(Files::Exists("takes"));
}
