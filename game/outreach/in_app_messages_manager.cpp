/*
 * Chooses one backend message for this run. LoadMessages starts Select, which sorts the list by
 * priority and lets Choose walk through it; Judge decides for each candidate whether it qualifies,
 * is used up or is kept. The ids of used messages live in the save, so they carry over between
 * selections. The chosen message is copied and its picture fetched, and it stays ready until
 * Consume or a new selection.
 */
#include "game/outreach/in_app_messages_manager.h"

#include "engine/data/http.h"
#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "engine/drawing/sprite.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/json_utils.h"
#include "game/economy/hats/accessory_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/challenge/daily_challenge_manager.h"

RECORD(InAppMessageData, MESSAGE_ID, DISABLED, PRIORITY, USER_ID, AGE_GROUP, ACTION_TYPE, ACTION_VALUE, TEXT_TITLE, TEXT_MESSAGE,
       FONT_SIZE_MESSAGE, FONT_ALIGN_MESSAGE, CUSTOM_IMAGE, IMAGE_URL)
COMPONENT(InAppMessagesManager, Component, purchaseSongEndMessages)

namespace {
constexpr int LowestPriority = 10;
// 2 << 20 is 2 * 1,048,576 = 2,097,152 bytes.
constexpr size_t LargestPicture = 2 << 20;  // bytes

// The step is busy only while a selection runs. If LoadMessages returns early, there is none and
// the start goes on at once.
const LoadingStepRow loadMessages({.state = ELoadingState::InAppMessages,
                                   .start = [] { InAppMessagesManager::Instance()->LoadMessages(false); },
                                   .isBusy = [] { return InAppMessagesManager::Instance()->IsLoading(); }});

// Missing, empty and unreadable data all end as an empty list, for which Select makes no choice.
std::vector<InAppMessageData> ReadMessages() {
    const std::optional<std::string>& text = ServerManager::Instance()->CombinedDataInAppMessages();
    if (!text || text->empty()) return {};
    return JsonUtils::FromJson<InAppMessageData>(*text, "in-app messages").value_or(std::vector<InAppMessageData>());
}

std::vector<int> ConsumedIds() {
    const std::string list = SaveManager::Instance()->GetInAppMessagesConsumed();
    std::vector<int> ids;
    for (const auto& entry : Unicode::Split(list, ",")) {
        if (const auto id = Numbers::ParseInt(entry)) ids.push_back(*id);
    }
    return ids;
}

// Priorities 1 to 10 stand as they are; 0, -3 or 50 all become 11 and so come last.
int Rank(const InAppMessageData& message) {
    return message.PRIORITY >= 1 && message.PRIORITY <= LowestPriority ? message.PRIORITY : LowestPriority + 1;
}

bool IsDailyChallengeWaiting() {
    DailyChallengeManager& challenge = *DailyChallengeManager::Instance();
    if (!challenge.IsValidServerData()) return false;
    // Refreshed first, so that the two questions below are answered for the current challenge.
    challenge.OnRefresh();
    return challenge.IsCurrentValidChallenge() && !challenge.IsCurrentDailyChallengeCompleted();
}
}  // namespace

void InAppMessagesManager::LoadMessages(bool isForced) {
    // On the splash scene the welcome screen must have been visited before; in other scenes this
    // does not matter.
    const bool isWelcomed = SaveManager::Instance()->IsScreenVisitedNewWelcomeScreen() || !SceneLauncher::IsSplash();
    if ((isLoaded && !isForced) || !isWelcomed || !ServerManager::Instance()->IsValidConnection()) return;
    // Two selections at once would write the same fields, so the older one ends first.
    m_Selection.Stop();
    m_Selection = Select();
}

void InAppMessagesManager::RefreshMessages() {
    const EMessageAction action = m_MessageData.ActionType();
    // These are the two kinds that Judge refuses in study mode; another chosen message stays as it
    // is.
    const bool isForHomeOnly = action == EMessageAction::PlayerSignIn || action == EMessageAction::DailyChallenge;
    if (!m_IsReadyToShow || !isForHomeOnly || !SaveManager::Instance()->IsStudyModeEnabled()) return;
    m_IsReadyToShow = false;  // also where no other can be chosen now
    LoadMessages(true);
}

void InAppMessagesManager::Consume() {
    // Reads and clears the flag in one step, so a repeated call does not record the message again.
    if (!std::exchange(m_IsReadyToShow, false)) return;
    m_MessagePicture = {};
    SaveManager::Instance()->AddInAppMessageConsumed(m_MessageData.MESSAGE_ID, true);
    SaveManager::Instance()->ResetInAppMessagesConsumed(false);
}

std::string InAppMessagesManager::GetPurchaseSongEndMessage() const {
    return purchaseSongEndMessages.empty() ? "" : Random::OneOf(purchaseSongEndMessages);
}

// Clears the old choice first, so that nothing stale shows if this selection finds nothing. The
// message is ready before its picture arrives; IsLoading stays true until the fetch ends.
Routine InAppMessagesManager::Select() {
    m_IsReadyToShow = false;
    m_MessagePicture = {};
    std::vector<InAppMessageData> messages = ReadMessages();
    if (!messages.empty()) {
        // Must be set before Choose, which uses it to tell whether one message is left.
        messageListCount = std::ssize(messages);
        // Stable, so messages of equal rank keep the backend's order.
        std::ranges::stable_sort(messages, {}, Rank);
        SaveManager::Instance()->ResetInAppMessagesConsumed(false);
        const InAppMessageData* chosen = Choose(messages);
        if (!chosen) chosen = Choose(messages);  // the first attempt has put them all back
        // `chosen` points into the local list, so the message is copied to outlive this routine.
        if (chosen) m_MessageData = *chosen;
        m_IsReadyToShow = chosen;
    }
    if (m_IsReadyToShow) co_await FetchPicture();
    co_await ServiceStep();
    // Also set when nothing was chosen, so that only a forced call reads the list again.
    isLoaded = true;
}

// Without a web address, or after a failed call, the message simply has no downloaded picture, and
// the pop-up falls back to one of its own.
Routine InAppMessagesManager::FetchPicture() {
    const std::string& address = m_MessageData.IMAGE_URL;
    if (!address.starts_with("https://") && !address.starts_with("http://")) co_return;
    const HttpCall call({.address = address, .deadlineSeconds = PictureDeadline, .sizeLimit = LargestPicture});
    co_await Finished(call);
    if (call.Answer().IsSuccess()) m_MessagePicture = Sprite::FromBytes(call.Answer().body);
}

const InAppMessageData* InAppMessagesManager::Choose(const std::vector<InAppMessageData>& messages) {
    SaveManager& save = *SaveManager::Instance();
    const std::vector<int> consumed = ConsumedIds();
    // With 5 messages and 4 consumed ids, 5 - 4 = 1 marks the last one. The ids are read before
    // the loop, so those added during this pass do not change the flag.
    const bool isLastOne = messageListCount - std::ssize(consumed) == 1;
    for (const InAppMessageData& message : messages) {
        if (message.IsDisabled() || std::ranges::count(consumed, message.MESSAGE_ID) > 0) continue;
        const EVerdict verdict = Judge(message, isLastOne);
        if (verdict == EVerdict::Qualifies) return &message;
        // Recorded at once, so the next selection skips it. A kept message is passed over without
        // a trace and judged again next time.
        if (verdict == EVerdict::Consumed) save.AddInAppMessageConsumed(message.MESSAGE_ID);
    }
    save.ResetInAppMessagesConsumed(true);
    return nullptr;
}

// More than a test: for song pack messages FindSongPack also stores the pack that the pop-up will
// name and open. The audience is checked first, so a message for other players is used up whatever
// its action.
InAppMessagesManager::EVerdict InAppMessagesManager::Judge(const InAppMessageData& message, bool isLastOne) {
    using enum EMessageAction;
    const SaveManager& save = *SaveManager::Instance();
    const ServerManager& server = *ServerManager::Instance();
    const SongDataManager& songs = *SongDataManager::Instance();
    if (!message.IsFor(server.GetUserId(), AnalyticsManager::GetAgeGroup(save.PlayerAge()))) return EVerdict::Consumed;

    const auto onlyIf = [](bool applies, EVerdict otherwise = EVerdict::Consumed) {
        return applies ? EVerdict::Qualifies : otherwise;
    };
    // The last one would keep the list from starting anew.
    const EVerdict later = isLastOne ? EVerdict::Consumed : EVerdict::Kept;
    const int pack = message.ActionValue();
    switch (message.ActionType()) {
        case OpenSequencerNotVisited: return onlyIf(!save.IsScreenVisitedSequencer());
        // Kept, because the player may still visit the sequencer.
        case OpenSequencerAlreadyVisited: return onlyIf(save.IsScreenVisitedSequencer(), EVerdict::Kept);
        case OpenSongPack_Purchase: return onlyIf(FindSongPack(songs.GetNotPurchasedSongIDs(), pack));
        case OpenSongPack_Continue: {
            const std::vector<int> begun = songs.GetNotCompletedSongIDs();
            // With no pack begun, one may be begun later, so a message with a priority of 1 or
            // more can wait. If others are begun but not the wanted one, it is used up.
            return onlyIf(FindSongPack(begun, pack), begun.empty() && message.PRIORITY >= 1 ? later : EVerdict::Consumed);
        }
        case SelectSongPack:
            // This action needs a named pack; FindSongPack would otherwise pick one at random.
            if (pack == InAppMessageData::NoValue) return EVerdict::Consumed;
            return onlyIf(FindSongPack(songs.GetNotPurchasedSongIDs(), pack) ||
                          FindSongPack(songs.GetNotCompletedSongIDs(), pack));
        case OpenHatShop: return onlyIf(AccessoryManager::Instance()->IsHatsLeftToBuy());
        case OpenPublishedSongs: return onlyIf(!save.IsDisablePublishedSongs());
        case PlayerSignIn:
            return onlyIf(server.HasServer() && server.IsAnonymousConnection() && !save.IsStudyModeEnabled(), later);
        case DailyChallenge: return onlyIf(!save.IsStudyModeEnabled() && IsDailyChallengeWaiting(), later);
        // Actions without a condition, such as the coin shop or practice, and also unknown ones,
        // which show as plain text with a close button.
        default: return EVerdict::Qualifies;
    }
}

// The wanted one, or any where none is wanted.
bool InAppMessagesManager::FindSongPack(const std::vector<int>& packs, int wanted) {
    // With no packs at all, `wanted` stays NoValue, is not found below, and m_CustomSongId keeps
    // its old value.
    if (wanted == InAppMessageData::NoValue && !packs.empty()) wanted = Random::OneOf(packs);
    if (std::ranges::count(packs, wanted) == 0) return false;
    m_CustomSongId = wanted;
    return true;
}
