/*
 * Holds the tests that each thing for sale has to pass, whatever it is; the rows come from the
 * files that call INSTANTIATE_TEST_SUITE_P. A test sets the balance from the row's price, opens
 * the offer and then compares ownership and balance. The last one also copies the data folder
 * after each step and starts the engine from those copies.
 */
#include "tests/economy/purchase_test.h"

#include <filesystem>
#include <fstream>

#include "engine/interface/text.h"
#include "game/economy/currency_reward.h"
#include "game/economy/purchase/missing_currency_pop_up.h"

namespace {
namespace fs = std::filesystem;
using Disk = std::map<fs::path, std::string>;

// Must outlast the slowest celebration, or later writes to the disk would go unseen.
constexpr int CelebrationFrames = 330;  // the longest is that of a coin pack

// Maps each path to its bytes, so two results are equal only if the same files hold the same
// content. Empty folders aren't recorded.
Disk ReadDisk(const fs::path& folder) {
    Disk disk;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        std::string& bytes = disk[entry.path()] = std::string(entry.file_size(), 0);
        std::ifstream(entry.path(), std::ios::binary).read(bytes.data(), std::ssize(bytes));
    }
    return disk;
}

void WriteDisk(const fs::path& folder, const Disk& disk) {
    // Files that came after the remembered state have to go, or a restart would see a mixture.
    fs::remove_all(folder);
    for (const auto& [path, bytes] : disk) {
        fs::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << bytes;
    }
}
}  // namespace

TEST_P(PurchaseTest, WithPlentyTwoQuickTapsPayOnce) {
    const int price = GetParam().price.value;
    OpenWith(3 * price);
    // The pixel is taken once, before the first tap, as the button may be gone by the second.
    const Vector2 pixel = player.PixelOf(BuyButton());
    player.TapAt(pixel);
    player.TapAt(pixel);
    for (int frame = 0; frame < 120; ++frame) {
        // With a price of 200, 600 become 400; a second charge would leave 200. The check comes
        // before the frame is run, so thing and payment must be there as soon as the taps are
        // done.
        ASSERT_TRUE(GetParam().isOwned() && Balance() == 2 * price) << "frame " << frame << ", balance " << Balance();
        player.Frames();
    }
    EXPECT_FALSE(BuyButton().IsActiveInTree());
}

TEST_P(PurchaseTest, WithOneTooFewNothingIsTakenAndTheOneIsNamed) {
    OpenWith(GetParam().price.value - 1);
    Tap("Buy Button");
    ASSERT_TRUE(MissingCurrencyPopUp::Instance()->IsOpen());
    EXPECT_EQ(player.Find<Text>("Missing Value").GetText(), "1");
    EXPECT_EQ(player.Find("Coin Shop Button").IsActiveInTree(), GetParam().price.type == EPriceType::Coins);
    Tap("Missing Currency Canvas/Pop-up/Window/Close Button");
    EXPECT_FALSE(GetParam().isOwned());
    EXPECT_EQ(Balance(), GetParam().price.value - 1);
}

// A kill leaves the files as they lie. So each state that they have after some frame is started from.
TEST_P(PurchaseTest, WithExactlyEnoughAKillAtAnyFrameLeavesTheThingOrTheMoney) {
    const int price = GetParam().price.value;
    OpenWith(price);
    std::vector<Disk> disks;
    const auto remember = [&] {
        Disk disk = ReadDisk(player.settings.dataFolder);
        // Only changes are kept, which saves a restart for each frame that wrote nothing.
        if (disks.empty() || disk != disks.back()) disks.push_back(std::move(disk));
    };
    player.Press(player.PixelOf(BuyButton()));
    remember();
    player.Lift();
    remember();
    // Index of the state right after the finger is lifted. If lifting wrote nothing it would be 0,
    // which the assertion below rules out.
    const size_t firstBought = disks.size() - 1;
    for (int frame = 0; frame < CelebrationFrames; ++frame) {
        player.Frames();
        remember();
    }
    ASSERT_FALSE(PurchasePopUp::Instance()->IsShowing() || CurrencyReward::Instance()->IsActive());
    ASSERT_GT(firstBought, 0u);

    for (size_t index = 0; index < disks.size(); ++index) {
        // The engine is stopped first, so that it can't write over the files being laid out.
        player.StopEngine();
        WriteDisk(player.settings.dataFolder, disks[index]);
        player.StartEngine();
        Scene::LoadNow("Core", Scene::ERole::Beside);  // no more: the start-up would give every instrument away
        const bool isBought = index >= firstBought;
        EXPECT_EQ(GetParam().isOwned(), isBought) << "state " << index;
        EXPECT_EQ(Balance(), isBought ? 0 : price) << "state " << index;
    }
    // The last state is also taken through the full way to the hub, where the purchase must still
    // hold.
    player.StopEngine();
    player.GoToHub();
    EXPECT_TRUE(GetParam().isOwned());
    EXPECT_EQ(Balance(), 0);
}
